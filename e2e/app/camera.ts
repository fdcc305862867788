import type { CameraSource } from '@platform/camera';

/** A simulated camera that films a dark table. Journeys add the detected cards themselves. */
export const darkCamera: CameraSource = {
  permission: async () => 'granted',
  hasCamera: async () => true,
  async open() {
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d')!;
    const draw = () => context.fillRect(0, 0, canvas.width, canvas.height);
    draw();
    const stream = canvas.captureStream();
    // Painted again and again, since a canvas only produces a frame when it changes.
    const film = setInterval(() => (stream.active ? draw() : clearInterval(film)), 200);
    return { id: 'dark', stream, abilities: { torch: false, focus: false }, apply: async () => {} };
  },
};
