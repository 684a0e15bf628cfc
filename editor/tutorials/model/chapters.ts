import type { InAppTutorialFlowStep } from './InAppTutorial';

interface Chapter {
  start: number;
  end: number;
}

/** Chapters end with the steps that are checkpoints, and with the last one. */
function getChapters(flow: readonly InAppTutorialFlowStep[]): Chapter[] {
  const ends = [...flow.flatMap((step, index) => (step.isCheckpoint ? [index] : [])), flow.length - 1];
  return ends.map((end, index) => ({ start: index === 0 ? 0 : ends[index - 1]! + 1, end }));
}

/** How much of each chapter is done at a step, from 0 to 100. */
export const getChaptersProgress = (flow: readonly InAppTutorialFlowStep[], stepIndex: number): number[] =>
  getChapters(flow).map(({ start, end }) => {
    if (stepIndex >= end) return 100;
    return stepIndex < start ? 0 : Math.floor(((stepIndex - start) / (end - start)) * 100);
  });

/** The same for the chapter that the step is in. */
export function getCurrentChapterProgress(flow: readonly InAppTutorialFlowStep[], stepIndex: number): number {
  const current = getChapters(flow).findIndex(({ start, end }) => start <= stepIndex && stepIndex <= end);
  return getChaptersProgress(flow, stepIndex)[current] ?? 0;
}
