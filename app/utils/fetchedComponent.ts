import { useEffect, useState, type FunctionComponent } from 'react';
import { recordErrorOnce } from './logs';

/** A component whose script is fetched when it is first wanted, or a little before. */
export interface FetchedComponent<Props> {
  /** Prefetches the script, so that the component is there at once when it is wanted. Never fails. */
  prepare(): Promise<void>;
  useComponent(): {
    /** Missing until the script is here. */
    Component: FunctionComponent<Props> | undefined;
    hasFailed: boolean;
    retry: () => void;
  };
}

export function fetchedComponent<Props>(
  load: () => Promise<{ default: FunctionComponent<Props> }>,
): FetchedComponent<Props> {
  let loaded: FunctionComponent<Props> | undefined;
  const fetch = async () => (loaded ??= (await load()).default);

  function useComponent() {
    const [Component, setComponent] = useState(() => loaded);
    const [hasFailed, setFailed] = useState(false);
    useEffect(() => {
      if (Component || hasFailed) return;
      fetch().then(
        (component) => setComponent(() => component),
        (error) => {
          recordErrorOnce(error);
          setFailed(true);
        },
      );
    }, [Component, hasFailed]);
    return { Component, hasFailed, retry: () => setFailed(false) };
  }

  const done = () => {};
  return { prepare: () => fetch().then(done, done), useComponent };
}
