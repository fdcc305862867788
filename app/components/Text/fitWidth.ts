/** Keeps the font of a one-line text as large as its room allows; returns the way out. */
export function fitWidth(element: HTMLElement, smallest: number): () => void {
  const fit = () => {
    element.style.fontSize = '';
    const { clientWidth, scrollWidth } = element;
    if (scrollWidth <= clientWidth || clientWidth === 0) return;
    const size = parseFloat(getComputedStyle(element).fontSize);
    element.style.fontSize = `${size * Math.max(smallest, clientWidth / scrollWidth)}px`;
  };
  const observer = new ResizeObserver(fit);
  observer.observe(element);
  fit();
  return () => observer.disconnect();
}
