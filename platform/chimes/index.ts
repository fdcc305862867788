/**
 * Short tones for people who look elsewhere. They are made here, so there is nothing to load. Browsers let a page sound
 * only after it was touched; until then it stays silent.
 */

/** Hertz and the seconds after which each note begins, struck like a small bell. */
const NOTES = {
  short: [[1318.5, 0]],
  high: [
    [1318.5, 0],
    [1760, 0.09],
    [2637, 0.18],
  ],
} satisfies Record<string, [pitch: number, at: number][]>;

type Chime = keyof typeof NOTES;

const LOUDNESS = 0.16;
const RINGS_FOR = 0.32;

/** A bell's overtone is a little sharp, and gone sooner. */
const PARTIALS = [
  { ratio: 1, loudness: 1, lasts: 1 },
  { ratio: 2.76, loudness: 0.3, lasts: 0.45 },
];

export interface ChimePlayer {
  play(chime: Chime): void;
  release(): void;
}

/** Null where the browser has no sound. */
export function openChimePlayer(): ChimePlayer | null {
  if (typeof AudioContext === 'undefined') return null;
  const audio = new AudioContext({ latencyHint: 'interactive' });

  function strike(pitch: number, at: number) {
    for (const { ratio, loudness, lasts } of PARTIALS) {
      const tone = new OscillatorNode(audio, { frequency: pitch * ratio });
      const volume = new GainNode(audio, { gain: 0 });
      volume.gain.setValueAtTime(0, at);
      volume.gain.linearRampToValueAtTime(LOUDNESS * loudness, at + 0.004);
      volume.gain.exponentialRampToValueAtTime(0.0001, at + RINGS_FOR * lasts);
      tone.connect(volume).connect(audio.destination);
      tone.start(at);
      tone.stop(at + RINGS_FOR * lasts);
    }
  }

  return {
    play(chime) {
      const strikeAll = () => NOTES[chime].forEach(([pitch, at]) => strike(pitch, audio.currentTime + at));
      if (audio.state === 'running') strikeAll();
      // Before the page's first touch `resume` would wait for it, and the chime would come long after its event.
      else if (navigator.userActivation?.hasBeenActive) void audio.resume().then(strikeAll, () => {});
    },
    release: () => void audio.close(),
  };
}
