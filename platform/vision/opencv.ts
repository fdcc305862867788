/** OpenCV, fetched when somebody first wants to see cards: several megabytes, and seconds until it is ready. */
import type * as Library from '@techstark/opencv-js';

/** The library's types, with a function that they lack. */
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

export async function loadOpenCv(): Promise<OpenCv> {
  const { library } = await import('./opencvLibrary');
  const cv = library as OpenCv & { onRuntimeInitialized?: () => void };
  if (!cv.Mat) await new Promise<void>((resolve) => (cv.onRuntimeInitialized = resolve));
  return cv;
}
