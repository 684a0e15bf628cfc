import { readFileSync, writeFileSync } from 'node:fs';
import { relative } from 'node:path';
import { BaseSequencer } from 'vitest/node';

const file = new URL('testDurations.json', import.meta.url);
/** In seconds. Shorter tests fit in anywhere. */
const shortestNoted = 10;

/**
 * Starts the test files that take long first, or the last of them would run alone. A fresh clone only knows what was
 * noted here.
 */
export class SlowestFirst extends BaseSequencer {
  /**
   * @override
   * @param {import('vitest/node').TestSpecification[]} files
   */
  async sort(files) {
    const durations = JSON.parse(readFileSync(file, 'utf8'));
    /** @param {import('vitest/node').TestSpecification} test */
    const get = ({ moduleId }) =>
      durations[relative(this.ctx.config.root, moduleId).replaceAll('\\', '/')] ?? 0;
    /** @param {import('vitest/node').TestSpecification} test */
    const getGroup = ({ project }) => project.config.sequence.groupOrder;
    return (await super.sort(files)).sort(
      (one, other) => getGroup(one) - getGroup(other) || get(other) - get(one),
    );
  }
}

/** Notes the durations of a run of all tests: `KELVARO_NOTE_DURATIONS=1 npm test`, on a quiet machine. */
export const durationsReporter = {
  /** @param {readonly import('vitest/node').TestModule[]} modules */
  onTestRunEnd(modules) {
    const durations = modules
      .map((module) => [module.relativeModuleId, Math.round(module.diagnostic().duration / 1000)])
      .filter(([, seconds]) => Number(seconds) >= shortestNoted)
      .sort();
    writeFileSync(file, `${JSON.stringify(Object.fromEntries(durations), null, 2)}\n`);
  },
};
