/** Longer than any panel takes to fold. */
const FOLDED_MS = 800;

/**
 * To be called as a panel's header is pressed: it stays under the finger while another panel above it folds away, however
 * high that was. Whoever scrolls meanwhile goes where they like.
 */
export function holdInPlace(header: HTMLElement): void {
  let content = header;
  let scroller = header.parentElement;
  while (scroller && getComputedStyle(scroller).overflowY !== 'auto') {
    content = scroller;
    scroller = scroller.parentElement;
  }
  if (!scroller) return;
  const list = scroller;
  const place = header.getBoundingClientRect().top;
  const sizes = new ResizeObserver(() => {
    list.scrollTop += header.getBoundingClientRect().top - place;
  });
  sizes.observe(content);
  const end = () => {
    sizes.disconnect();
    clearTimeout(timer);
    for (const movement of ['touchmove', 'wheel']) list.removeEventListener(movement, end);
  };
  const timer = setTimeout(end, FOLDED_MS);
  for (const movement of ['touchmove', 'wheel']) list.addEventListener(movement, end, { passive: true });
}
