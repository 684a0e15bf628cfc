/*
 * Shows the results of gameplay tests as a table, with a row for each test. The rows come from the
 * caller and the dialog keeps no state: it counts the passed tests at each render. The close
 * button, a request to close and applying all end in `onClose`, while a click on a test's name
 * hands its row to `onOpenTest`.
 */
import {
  type GameplayTestReference,
  getGameplayTestProjectItemName,
} from '@editor/project/items/gameplayTests';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Table } from '@ui/lists/Table';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { Link } from '@ui/text/Link';
import { GameplayTestStatusChip } from './GameplayTestStatusChip';
import type { GameplayTestResult } from './results';
import { formatGameplayTestDuration } from './statuses';
import type { GameplayTestsReportRow } from './userRuns';

/**
 * An error goes before a failed assertion, even when the assertion failed earlier. With neither,
 * the cell is empty.
 */
function describeFirstProblem({ errors, assertions }: GameplayTestResult): string {
  const failed = assertions.find(({ passed }) => !passed);
  if (errors.length > 0 || !failed) return errors[0] ?? '';
  return failed.line ? t('Line {line}: {message}', { ...failed }) : failed.message;
}

interface GameplayTestsReportDialogProps {
  report: GameplayTestsReportRow[];
  onOpenTest(test: GameplayTestReference): void;
  onClose(): void;
}

export function GameplayTestsReportDialog({ report, onOpenTest, onClose }: GameplayTestsReportDialogProps) {
  // Tests that were stopped, timed out or never ran still count in the total: one passed and one
  // stopped give "1 of 2 passed".
  const passedCount = report.filter(({ result }) => result.status === 'passed').length;
  return (
    <Dialog
      open
      id="gameplay-tests-report"
      title={t('Gameplay tests')}
      subtitle={report.length > 0 && t('{passedCount} of {0} passed', { passedCount, 0: report.length })}
      maxWidth="md"
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      onRequestClose={onClose}
      onApply={onClose}
    >
      {report.length === 0 ? (
        <EmptyMessage>{t('There is no gameplay test yet. Add one in the project manager.')}</EmptyMessage>
      ) : (
        <Table
          columns={[t('Test'), t('Result'), t('First problem')]}
          rows={report.map((row) => [
            <Link key="name" href="#" onClick={() => onOpenTest(row)}>
              {getGameplayTestProjectItemName(row.scope, row.testName)}
            </Link>,
            <GameplayTestStatusChip
              key="status"
              size="small"
              status={row.result.status}
              details={row.result.durationMs > 0 && formatGameplayTestDuration(row.result.durationMs)}
            />,
            describeFirstProblem(row.result),
          ])}
        />
      )}
    </Dialog>
  );
}
