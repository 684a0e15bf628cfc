/*
 * Shows a script call as an expandable row with sections for its error, code, operations, console
 * output and result. The arguments and the output of the call are read property by property
 * through SafeExtractor, and a section whose data is missing or empty is left out. Records of what
 * the script called are summarized, then grouped, and a group of one is drawn as a single record.
 * The row and its code section share one hook for opening, so both unfold when the call starts to
 * wait for approval.
 */
import { t } from '@foundation/i18n';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { styled } from '@mui/material/styles';
import { LightweightJavaScriptCodeBlock } from '@ui/text/LightweightJavaScriptCodeBlock';
import { type ReactNode, useState } from 'react';
import { parseJsonObject } from '../model/aiRequest';
import type { FunctionCallItem } from './chatMessageItems';
import { FunctionCallRowLayout, FunctionCallStatusIcon } from './FunctionCallRowLayout';
import { getFunctionCallStatus, readOutput, useIsWaitingForApproval } from './functionCallStatus';
import {
  type FunctionCallRecordSummary,
  formatValueAsText,
  groupRecords,
  summarizeFunctionCallRecord,
} from './scriptRecords';

/**
 * The details of the row layout preserve white space, which is inherited. It is set back to normal
 * here, and pre elements turn it on again for themselves.
 */
const Sections = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  gap: 4,
  whiteSpace: 'normal',
  '& summary': { cursor: 'pointer', userSelect: 'none' },
  '& summary:hover': { color: 'var(--theme-text-default-color)' },
  '& details > :not(summary)': { margin: '4px 0 4px 14px' },
  '& .count': { opacity: 0.75, fontVariantNumeric: 'tabular-nums' },
  '& code, & pre': { fontFamily: 'Monaco, "Courier New", monospace', fontSize: 12 },
  '& pre': { whiteSpace: 'pre-wrap', overflowWrap: 'anywhere', maxHeight: 260, overflow: 'auto' },
  '& .failed': { color: 'var(--theme-message-error-color)' },
  '& .unchanged': { opacity: 0.7 },
});

interface RunScriptSectionProps {
  label: ReactNode;
  /**
   * Zero is shown too; the brackets are left out just when this is undefined.
   */
  count?: number;
  /** It also opens when this becomes true. */
  isOpenByDefault?: boolean;
  children: ReactNode;
}

/** What opens by itself stays open afterwards, until the user closes it. */
function useOpenState(opensByItself: boolean): [boolean, (isOpen: boolean) => void] {
  const [isOpen, setIsOpen] = useState(opensByItself);
  const [didOpenByItself, setDidOpenByItself] = useState(opensByItself);
  // The former value is kept in state to notice a change while rendering, and it must be updated
  // here or React would render without end. Going from false to true opens, and going back to
  // false leaves isOpen alone. A later true opens it again, even if the user has closed it in
  // between.
  if (opensByItself !== didOpenByItself) {
    setDidOpenByItself(opensByItself);
    if (opensByItself) setIsOpen(true);
  }
  return [isOpen, setIsOpen];
}

/**
 * The browser toggles a details element on its own, so onToggle copies its state back into React.
 * Children are mounted just while the section is open, which saves rendering long code or many
 * records, but any state inside them is lost on closing.
 */
function RunScriptSection({ label, count, isOpenByDefault = false, children }: RunScriptSectionProps) {
  const [isOpen, setIsOpen] = useOpenState(isOpenByDefault);
  return (
    <details open={isOpen} onToggle={({ currentTarget }) => setIsOpen(currentTarget.open)}>
      <summary>
        {label} {count !== undefined && <span className="count">({count})</span>}
      </summary>
      {isOpen && children}
    </details>
  );
}

const getRecordClass = (records: readonly FunctionCallRecordSummary[]): string | undefined => {
  // One failure marks the whole group as failed, while it takes all records to mark it as
  // unchanged.
  if (records.some(({ isFailed }) => isFailed)) return 'failed';
  return records.every(({ hasChangedNothing }) => hasChangedNothing) ? 'unchanged' : undefined;
};

/** What is longer than this has more to show. */
const longMessage = 60;

function FunctionCallRecordRow({
  record,
  isInsideGroup,
}: {
  record: FunctionCallRecordSummary;
  isInsideGroup: boolean;
}) {
  const { functionName, message, argumentsText, argumentsSummary, isFailed } = record;
  // Within a group the function name is already in the heading, so the arguments tell the records
  // apart and come first. A failed record leads with its message, since the reason matters more
  // there. Either one stands in when the other is missing.
  const summary = isInsideGroup && !isFailed ? (argumentsSummary ?? message) : (message ?? argumentsSummary);
  const label = (
    <span className={getRecordClass([record])}>
      {!isInsideGroup && <code>{functionName}</code>} {summary?.split('\n', 1)[0]?.slice(0, 100)}
    </span>
  );
  // Without arguments, a message of up to 60 characters stays a plain line, and one of 61 becomes
  // a section that opens to the full text, as the label is cut at 100 characters and at the first
  // line break.
  if (!argumentsText && (message?.length ?? 0) <= longMessage) return <div>{label}</div>;
  return (
    <RunScriptSection label={label}>
      {message && <div>{message}</div>}
      {argumentsText && <pre>{argumentsText}</pre>}
    </RunScriptSection>
  );
}

function FunctionCallRecordGroupRow({ functionName, records }: ReturnType<typeof groupRecords>[number]) {
  // Counted here so that failures can be seen in the heading while the group is closed.
  const failedCount = records.filter(({ isFailed }) => isFailed).length;
  const label = (
    <span className={getRecordClass(records)}>
      <code>{functionName}</code> ×{records.length}{' '}
      {failedCount > 0 && t('{failedCount} failed', { failedCount })}
    </span>
  );
  return (
    <RunScriptSection label={label}>
      <div>
        {records.map((record, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a record has no other identity
          <FunctionCallRecordRow key={index} record={record} isInsideGroup />
        ))}
      </div>
    </RunScriptSection>
  );
}

function RunScriptErrorBlock({ error }: { error: Record<string, unknown> }) {
  const lineNumber = SafeExtractor.extractNumberProperty(error, 'lineNumber');
  const place = [
    lineNumber !== null && t('line {lineNumber}', { lineNumber }),
    SafeExtractor.extractStringProperty(error, 'lastCalledFunctionName'),
  ].filter(Boolean);
  return (
    <div className="failed">
      {SafeExtractor.extractStringProperty(error, 'message')}
      {place.length > 0 && (
        <div>
          <code>{place.join(' · ')}</code>
        </div>
      )}
    </div>
  );
}

/** A script of the AI, with what it did. */
export function RunScriptFunctionCallRow({
  item,
  isRequestStopped,
}: {
  item: FunctionCallItem;
  isRequestStopped: boolean;
}) {
  const { call_id, arguments: json } = item.functionCall;
  const isWaiting = useIsWaitingForApproval(call_id);
  // Approval asks the user to judge the script, so the row unfolds when waiting begins. It doesn't
  // fold when the waiting ends.
  const [isExpanded, setIsExpanded] = useOpenState(isWaiting);

  const args = parseJsonObject(json);
  // The empty fallback hides the script section and doesn't count as something to expand.
  const code = SafeExtractor.extractStringProperty(args, 'js_code') ?? '';
  const output = readOutput(item);
  const records = (SafeExtractor.extractArrayProperty(output, 'functionCallRecords') ?? []).map(
    summarizeFunctionCallRecord,
  );
  // Entries that aren't strings are dropped before counting, so the number in the heading matches
  // the lines shown.
  const consoleLogs = (SafeExtractor.extractArrayProperty(output, 'consoleLogs') ?? []).filter(
    (line) => typeof line === 'string',
  );
  const found = SafeExtractor.extractObjectProperty(output, 'error');
  // An error object without a message is treated as no error: there is no red block, and no line
  // of the code is highlighted.
  const error = SafeExtractor.extractStringProperty(found, 'message') ? found : null;
  // An empty text leaves out the result section. A returned string is shown as ordinary text,
  // other values in a pre element that keeps their layout.
  const result = formatValueAsText(output?.['returnValue']);
  const status = getFunctionCallStatus(item, output, { isWaiting, isRequestStopped });
  const canExpand = !!code || records.length > 0 || consoleLogs.length > 0 || !!error;
  // Waiting for approval takes the place of the number of operations in the secondary label. With
  // no records that label is false, which the layout leaves out. The error comes before the other
  // sections, so a failure is the first thing seen on expanding.
  return (
    <FunctionCallRowLayout
      icon={<FunctionCallStatusIcon status={status} />}
      label={SafeExtractor.extractStringProperty(args, 'title') || t('Run a script')}
      secondaryLabel={
        isWaiting
          ? t('Waiting for approval')
          : records.length > 0 &&
            t('{0, plural, one {# operation} other {# operations}}', { 0: records.length })
      }
      isExpanded={isExpanded}
      onToggleExpanded={canExpand ? () => setIsExpanded(!isExpanded) : null}
    >
      <Sections>
        {error && <RunScriptErrorBlock error={error} />}
        {code && (
          <RunScriptSection label={t('Script')} isOpenByDefault={isWaiting}>
            <LightweightJavaScriptCodeBlock
              code={code}
              highlightedLineNumber={SafeExtractor.extractNumberProperty(error, 'lineNumber')}
            />
          </RunScriptSection>
        )}
        {records.length > 0 && (
          <RunScriptSection label={t('Operations')} count={records.length}>
            <div>
              {groupRecords(records).map((group, index) =>
                group.records.length === 1 ? (
                  // biome-ignore lint/suspicious/noArrayIndexKey: records are only ever added
                  <FunctionCallRecordRow key={index} record={group.records[0]!} isInsideGroup={false} />
                ) : (
                  // biome-ignore lint/suspicious/noArrayIndexKey: as above
                  <FunctionCallRecordGroupRow key={index} {...group} />
                ),
              )}
            </div>
          </RunScriptSection>
        )}
        {consoleLogs.length > 0 && (
          <RunScriptSection label={t('Console output')} count={consoleLogs.length}>
            <pre>{consoleLogs.join('\n')}</pre>
          </RunScriptSection>
        )}
        {result && (
          <RunScriptSection label={t('Result')}>
            {typeof output?.['returnValue'] === 'string' ? <div>{result}</div> : <pre>{result}</pre>}
          </RunScriptSection>
        )}
      </Sections>
    </FunctionCallRowLayout>
  );
}
