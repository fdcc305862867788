/** OpenCV, fetched when somebody first wants to see cards: several megabytes, and seconds until it is ready. */
import type * as Library from '@techstark/opencv-js';

/** What its type library leaves out. */
export type OpenCv = typeof Library & {
  /** Canny's edges from gradients that are known already. */
  Canny1(
    dx: Library.Mat,
    dy: Library.Mat,
    edges: Library.Mat,
    weak: number,
    strong: number,
    exact: boolean,
  ): void;
  integral(source: Library.Mat, sums: Library.Mat, depth: number): void;
};

type Loading = OpenCv & { onRuntimeInitialized?: () => void; then?: unknown };

export async function loadOpenCv(): Promise<OpenCv> {
  const library = (await import('@techstark/opencv-js')) as unknown as { default: Loading };
  const cv = library.default;
  // It looks like a promise that is fulfilled with itself, so awaiting it would never end.
  delete cv.then;
  if (!cv.Mat) await new Promise<void>((resolve) => (cv.onRuntimeInitialized = resolve));
  return cv;
}
