/**
 * Imports within the app point down this list, so that a screen can change without anything below it noticing. Types may
 * be named from anywhere.
 */
const FLOORS = [
  'start|shell|main\\.ts',
  'navigation',
  'screens|onboarding|Scanner|centering|widgets',
  'components',
  'store',
  'lib|services|actions|theme',
  'utils|config',
];

/** What any floor may use; none of it loads a floor above lib/. */
const DOORS =
  '^app/(actions/|store/(handle|useAppState|follow)\\.|store/persistence/launch\\.|store/sync/(cursor|keys|ready|pending)|navigation/(NavigationService|navigationRef|routes|TAB_ICONS)\\.)';

const folders = (names) => `^app/(${names.join('|')})(/|$)`;

const rule = (name, comment, from, to) => ({ name, comment, severity: 'error', from, to });

module.exports = {
  forbidden: [
    ...FLOORS.slice(1).map((floor, above) =>
      rule(
        'imports-point-down',
        'Move what both need further down, or open the screen through its route.',
        { path: folders([floor]) },
        { path: folders(FLOORS.slice(0, above + 1)), pathNot: DOORS },
      ),
    ),
    rule(
      'doors-stay-low',
      'Every floor may use this module, so it can only use lib/ and what lies below.',
      { path: DOORS },
      { path: folders(FLOORS.slice(0, 5)), pathNot: DOORS },
    ),
    rule(
      'screens-come-later',
      'The first script stays small: fetch the screen with import().',
      { path: folders(FLOORS.slice(0, 2)) },
      { path: folders([FLOORS[2]]), dependencyTypesNot: ['dynamic-import'] },
    ),
    rule(
      'areas-meet-by-routes',
      'An area of screens knows no other: navigate to it, or move what both need to components/ or lib/.',
      { path: '^app/(screens/[^/]+|onboarding|Scanner|centering|widgets)/' },
      // The camera is one screen with two tools, and the second is fetched when it is chosen.
      { path: folders([FLOORS[2]]), pathNot: ['^app/$1/', '^app/centering/CenteringTool'] },
    ),
    rule(
      'kit-knows-no-cards',
      'What knows cards or the store is no part of the kit: it goes to the folder of its subject.',
      { path: '^app/components/ui/' },
      {
        path: '^app/',
        pathNot: '^app/(components/ui|theme|utils|config|lib/(i18n|notices|sheets/(sheetRequest|leave)))',
      },
    ),
    rule(
      'catalogue-knows-no-user',
      'The catalogue works without an account.',
      { path: '^app/lib/catalog/' },
      { path: '^app/(services|lib/userData)/' },
    ),
    rule(
      'only-the-store-writes',
      'Dispatch a command of actions/: a write of its own never reaches the backend.',
      { path: '^app/', pathNot: '^app/(store|lib/userData/writes)/' },
      { path: '^app/lib/userData/writes/' },
    ),
    rule(
      'widgets-work-alone',
      'Widgets are drawn while the app is closed: nothing of its state or its screens can be there.',
      { path: '^app/widgets/' },
      { path: folders([...FLOORS.slice(0, 2), 'store']), pathNot: DOORS, reachable: true },
    ),
    {
      name: 'no-circles',
      comment: 'Which of the two modules runs first would hang on who asks first.',
      severity: 'error',
      from: {},
      to: { circular: true, viaOnly: { dependencyTypesNot: ['dynamic-import'] } },
    },
  ],
  options: {
    tsConfig: { fileName: 'tsconfig.json' },
    // Types are gone when the app runs.
    tsPreCompilationDeps: false,
    includeOnly: '^app/',
    exclude: '\\.test\\.|/testing/',
  },
};
