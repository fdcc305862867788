// Builds and starts the one server that all journeys share.
import type { TestProject } from 'vitest/node';
import { startProduct, type Product } from './product';

declare module 'vitest' {
  interface ProvidedContext {
    address: Product['address'];
    program: Product['program'];
  }
}

export default async function setup(project: TestProject) {
  const { address, program, stop } = await startProduct();
  project.provide('address', address);
  project.provide('program', program);
  return stop;
}
