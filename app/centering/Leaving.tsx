import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { useNavigation, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { back } from '@platform/back';
import type { TabEvents } from '@app/navigation/toolkit/tabs';
import type { Centering } from './useCentering';
import type { Questions } from './useQuestions';

type TabNavigation = NavigationProp<ParamListBase, string, undefined, never, object, TabEvents>;

interface Props {
  centering: Centering;
  questions: Questions;
  isInFront: boolean;
  /** Leaves an opened result. */
  onDone: () => void;
}

/**
 * Leaves the card under review, or the tool, by the back button and by the camera's tab.
 *
 * Stands before all that may open over the tool. After a look at another screen or app, everything listens for the back
 * button anew in the order in which it stands, and a press that closes a dialog mustn't throw the measured card away.
 */
export function Leaving({ centering, questions, isInFront, onDone }: Props) {
  const tabs = useNavigation<NavigationProp<ParamListBase>>();
  const { host, session, review } = centering;

  function leave(asks: boolean) {
    if (questions.isOpenRef.current || review.isSaving) return;
    if (review.isLive) host.switchTool('scanner');
    else if (review.open) onDone();
    else if (asks || (review.front && review.back)) questions.askWhetherToSave();
    else session.controller.discard();
  }

  const pressBack = useEffectEvent(() => {
    if (isInFront) leave(false);
    return isInFront;
  });
  useLayoutEffect(() => back.on(() => pressBack()), []);

  // A second press on the camera's tab, which is easily done by mistake.
  const leaveByTab = useEffectEvent(() => leave(true));
  useEffect(() => {
    if (!isInFront) return;
    return tabs.getParent<TabNavigation>()?.addListener('tabPress', () => leaveByTab());
  }, [isInFront, tabs]);
  return null;
}
