/** Prepares a picture for the detector: its edges in a small copy, and its greys as an integral image. */
import type { OpenCv } from '../opencv';

/** RGBA in the picture's true proportions. */
export interface Pixels {
  readonly data: Uint8ClampedArray;
  readonly width: number;
  readonly height: number;
}

export interface Scene {
  /** The picture's own size, which corners are given in. */
  readonly width: number;
  readonly height: number;
  /**
   * The integral image: for each corner of a pixel the sum of all greys above and to the left. It has one more row and
   * column than the picture.
   */
  readonly sums: Int32Array;
  readonly edges: Edges;
}

/** The small copy. Each pixel has the gradient of whichever colour changes most there. */
export interface Edges {
  readonly width: number;
  readonly height: number;
  /** The small copy's pixels to one of the picture's. */
  readonly scale: number;
  readonly across: Int16Array;
  readonly down: Int16Array;
  /** 255 on an edge, which is one pixel thin. */
  readonly marks: Uint8Array;
}

/** Longer sides find no more cards and take longer. */
const EDGES_SIDE = 480;

const WEAK_EDGE = 25;
const STRONG_EDGE = 70;

/** Edges are computed when they are first needed, since tracked cards are found without them. */
export function readScene(cv: OpenCv, pixels: Pixels): Scene {
  const { width, height } = pixels;
  const sums = withMatrices(cv, pixels, (full, grey, sums) => {
    cv.cvtColor(full, grey, cv.COLOR_RGBA2GRAY);
    cv.integral(grey, sums, cv.CV_32S);
    return sums.data32S.slice();
  });
  let edges: Edges | undefined;
  return {
    width,
    height,
    sums,
    get edges() {
      return (edges ??= readEdges(cv, pixels));
    },
  };
}

function readEdges(cv: OpenCv, pixels: Pixels): Edges {
  const scale = Math.min(1, EDGES_SIDE / Math.max(pixels.width, pixels.height));
  const [width, height] = [Math.round(pixels.width * scale), Math.round(pixels.height * scale)];
  return withMatrices(cv, pixels, (full, copy, blurred, dx, dy, marks) => {
    cv.resize(full, copy, new cv.Size(width, height), 0, 0, cv.INTER_LINEAR);
    cv.cvtColor(copy, copy, cv.COLOR_RGBA2RGB);
    cv.GaussianBlur(copy, blurred, new cv.Size(3, 3), 0);
    cv.Sobel(blurred, dx, cv.CV_16S, 1, 0);
    cv.Sobel(blurred, dy, cv.CV_16S, 0, 1);
    cv.Canny1(dx, dy, marks, WEAK_EDGE, STRONG_EDGE, true);
    return { width, height, scale, ...strongest(dx.data16S, dy.data16S), marks: marks.data.slice() };
  });
}

type Matrix = InstanceType<OpenCv['Mat']>;

/** Calls the function with OpenCV matrices and deletes them afterwards. Their memory is not garbage-collected. */
function withMatrices<Result>(
  cv: OpenCv,
  { data, width, height }: Pixels,
  work: (full: Matrix, ...empty: [Matrix, Matrix, Matrix, Matrix, Matrix]) => Result,
): Result {
  const full = new cv.Mat(height, width, cv.CV_8UC4);
  const empty = [new cv.Mat(), new cv.Mat(), new cv.Mat(), new cv.Mat(), new cv.Mat()] as const;
  try {
    full.data.set(data);
    return work(full, ...empty);
  } finally {
    for (const matrix of [full, ...empty]) matrix.delete();
  }
}

/** Uses the colour with the strongest gradient, since a red card and a green table may have the same grey. */
function strongest(dx: Int16Array, dy: Int16Array): Pick<Edges, 'across' | 'down'> {
  const across = new Int16Array(dx.length / 3);
  const down = new Int16Array(dx.length / 3);
  for (let at = 0, from = 0; at < across.length; at++) {
    let most = -1;
    for (const end = from + 3; from < end; from++) {
      const strength = dx[from]! * dx[from]! + dy[from]! * dy[from]!;
      if (strength <= most) continue;
      most = strength;
      across[at] = dx[from]!;
      down[at] = dy[from]!;
    }
  }
  return { across, down };
}
