/** The history of each tab. What a stack holds follows the account: signing in or out changes it under the user's feet. */
import type { ComponentType } from 'react';
import { useTranslation } from '@app/lib/i18n';
import { useAppState } from '@app/store/useAppState';
import { routesOfTab } from '../routes';
import { optionsOf, screenOf } from '../screens';
import type { TabRoute } from '../TAB_ICONS';
import { createStackNavigator } from '../toolkit/stack';

const AuthStack = createStackNavigator();

function AuthNavigator() {
  const { t } = useTranslation();
  return (
    <AuthStack.Navigator initialRouteName="Register">
      {['Register', 'Login', 'Forgot Password'].map((name) => (
        <AuthStack.Screen key={name} name={name} component={screenOf(name)} options={optionsOf(name, t)} />
      ))}
    </AuthStack.Navigator>
  );
}

/**
 * Pages of other people need a signed-in user. Others who follow a link there are asked to sign in, and then see the
 * page.
 */
const FOR_MEMBERS = new Set(['Profile', 'PublicList', 'PublicWatchlist']);

function stackOf(tab: TabRoute): ComponentType {
  const Stack = createStackNavigator();
  return function TabStack() {
    const { t } = useTranslation();
    const isLoggedIn = useAppState(({ loginReducer }) => Boolean(loginReducer.isLoggedIn));
    const hasUsername = useAppState(({ loginReducer }) => Boolean(loginReducer.username));
    return (
      <Stack.Navigator>
        {routesOfTab(tab, { isLoggedIn, hasUsername }).map((name) => {
          if (name === 'AuthStack')
            return (
              <Stack.Screen
                key={name}
                name={name}
                component={AuthNavigator}
                options={{ headerShown: false }}
              />
            );
          const screen = !isLoggedIn && FOR_MEMBERS.has(name) ? 'SignedOutLinkGate' : name;
          return (
            <Stack.Screen
              key={name}
              name={name}
              component={screenOf(screen)}
              options={optionsOf(screen, t)}
            />
          );
        })}
      </Stack.Navigator>
    );
  };
}

export const HomeNavigator = stackOf('SetsTab');
export const SearchNavigator = stackOf('SearchTab');
export const ScanNavigator = stackOf('ScanTab');
export const FriendsNavigator = stackOf('FriendsTab');
export const UserNavigator = stackOf('UserTab');
