// Part of the app's build: OpenCV comes as one script with its program inside as text, which a phone reads for seconds.
// As a file of its own the program is translated while it arrives, and the browser keeps the translation.
import type { Plugin } from 'vite';

const PROGRAM = /"data:application\/octet-stream;base64,([^"]+)"/;
const OPENING = /^\(function \(root, factory\) \{.*?\}\(this, function \(\) \{/s;
const CLOSING = /\}\)\);\s*$/;
/** Node modules that the library would import. */
const NODE_MODULES = /require\("(fs|path|crypto)"\)/g;
/** Code for module systems that aren't used here. */
const OTHER_WAYS =
  /if \(typeof exports === 'object' && typeof module === 'object'\).*?exports\["cv"\] = cv;/s;
/** Code that looks for the WebAssembly file beside the script, which is the wrong place. */
const PLACING = 'if(!isDataURI(wasmBinaryFile)){wasmBinaryFile=locateFile(wasmBinaryFile)}';

/** Has to be among the plugins of workers. */
export function openCvProgram(): Plugin {
  return {
    name: 'opencv-program',
    apply: 'build',
    enforce: 'pre',
    transform(code, id) {
      if (!id.endsWith('/@techstark/opencv-js/dist/opencv.js')) return null;
      const [text, program] = PROGRAM.exec(code) ?? [];
      if (!text || !OPENING.test(code) || !CLOSING.test(code) || !code.includes(PLACING))
        throw new Error('OpenCV is packed in another way than it was: see platform/vision/build.ts.');
      const source = Buffer.from(program!, 'base64');
      const file = this.emitFile({ type: 'asset', name: 'opencv.wasm', source });
      return code
        .replace(text, () => `import.meta.ROLLUP_FILE_URL_${file}`)
        .replace(PLACING, '')
        .replace(NODE_MODULES, 'undefined')
        .replace(OTHER_WAYS, '')
        .replace(OPENING, 'export default (function () {')
        .replace(CLOSING, '})();');
    },
  };
}
