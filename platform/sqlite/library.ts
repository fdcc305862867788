// The part of the package that the page and its worker share. The whole package would bring a worker of its own.
export { default } from '@sqlite.org/sqlite-wasm';
