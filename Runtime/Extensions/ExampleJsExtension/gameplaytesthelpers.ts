/** Only exported for gameplay tests, whose scripts can then call `harness.countExampleObjects()`. */
import { gameplayTests } from '@runtime/gameplayTests';

gameplayTests.addHarnessHelpers({
  countExampleObjects(): number {
    return this.getScene()
      .getAllInstances()
      .filter(({ type }) => type.startsWith('MyDummyExtension::')).length;
  },
});
