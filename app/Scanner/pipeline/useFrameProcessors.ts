import { useLayoutEffect, useState } from 'react';
import { createFramePipeline, type PipelineInputs } from './framePipeline';

/** The scanner's pipeline, which always works with the latest render's inputs and is itself the same in all of them. */
export function useFrameProcessors(inputs: PipelineInputs) {
  const [{ update, ...pipeline }] = useState(() => createFramePipeline(inputs));
  useLayoutEffect(() => update(inputs));
  return pipeline;
}
