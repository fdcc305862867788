import type { CameraSource } from '@platform/camera';

/** A camera that looks at a dark table. What it should see, journeys say themselves. */
export const darkCamera: CameraSource = {
  permission: async () => 'granted',
  hasCamera: async () => true,
  async open() {
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d')!;
    const draw = () => context.fillRect(0, 0, canvas.width, canvas.height);
    draw();
    const stream = canvas.captureStream();
    // A picture comes only when the canvas is painted.
    const film = setInterval(() => (stream.active ? draw() : clearInterval(film)), 200);
    return { id: 'dark', stream, abilities: { torch: false, focus: false }, apply: async () => {} };
  },
};
