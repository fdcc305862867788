export { Dialog, type DialogProps } from './Dialog';
export { DialogIcon } from './DialogIcon';
export { useConfirmDialog, type ConfirmOptions } from './useConfirmDialog';
