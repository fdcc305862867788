import { useEffect, useRef } from 'react';

/** For an introduction, which covers the whole screen: it takes the focus from everything but the tab bar. */
export function useIntroFocus() {
  const intro = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const page = intro.current!.ownerDocument;
    if (!page.activeElement?.closest('nav')) intro.current!.focus();
  }, []);
  return intro;
}
