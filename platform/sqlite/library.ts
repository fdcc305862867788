// What the page and its worker share of the package: the rest of it would bring a worker of its own.
export { default } from '@sqlite.org/sqlite-wasm';
