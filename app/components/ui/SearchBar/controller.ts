import { useLayoutEffect, useState } from 'react';
import { createSignal } from '@platform/signal';

/** The text of one search field, for screens where more than the field itself changes it. */
export interface HeaderSearchController {
  get(): string;
  /** Tells everyone, also when the text is the same. */
  set(text: string): void;
  subscribe(listener: () => void): () => void;
  focus(): void;
  blur(): void;
  /** To be used as the field's ref. */
  attach(input: HTMLInputElement | null): void;
  setOnChange(listener: (text: string) => void): void;
}

function createHeaderSearchController(): HeaderSearchController {
  let text = '';
  let input: HTMLInputElement | null = null;
  let onChange: (text: string) => void = () => {};
  const changed = createSignal();
  return {
    get: () => text,
    set(next) {
      text = next;
      changed.emit();
      onChange(next);
    },
    subscribe: changed.subscribe,
    focus: () => input?.focus(),
    blur: () => input?.blur(),
    attach: (next) => void (input = next),
    setOnChange: (listener) => void (onChange = listener),
  };
}

/** Keeps one controller as long as its component lives. It always calls the latest listener. */
export function useHeaderSearchController(onChange: (text: string) => void): HeaderSearchController {
  const [controller] = useState(createHeaderSearchController);
  useLayoutEffect(() => controller.setOnChange(onChange), [controller, onChange]);
  return controller;
}
