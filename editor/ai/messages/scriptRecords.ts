/** What a script of the AI did, from the records of its calls. They come from outside: any field may be missing. */
import { SafeExtractor } from '@foundation/SafeExtractor';

export interface FunctionCallRecordSummary {
  functionName: string;
  message: string | null;
  argumentsText: string | null;
  /** On one line. */
  argumentsSummary: string | null;
  isFailed: boolean;
  hasChangedNothing: boolean;
}

function toJson(value: unknown, indentation?: number): string | null {
  try {
    return JSON.stringify(value, null, indentation) ?? null;
  } catch {
    return null;
  }
}

/** Null when there is nothing to show. */
export function formatValueAsText(value: unknown): string | null {
  if (value === null || value === undefined) return null;
  return typeof value === 'string' ? value || null : toJson(value, 2);
}

function summarizeArguments(value: unknown): string | null {
  const args = SafeExtractor.extractObject(value);
  if (!args) return typeof value === 'object' && value !== null ? toJson(value) : formatValueAsText(value);
  const parts = Object.entries(args).map(([key, each]) => {
    const json = toJson(each);
    return json === null ? key : `${key}: ${json}`;
  });
  return parts.join(', ') || null;
}

export function summarizeFunctionCallRecord(record: unknown): FunctionCallRecordSummary {
  const { args, success } = SafeExtractor.extractObject(record) ?? {};
  const output = SafeExtractor.extractObjectProperty(record, 'output');
  return {
    functionName: SafeExtractor.extractStringProperty(record, 'functionName') ?? '(unknown)',
    message: SafeExtractor.extractStringProperty(output, 'message'),
    argumentsText: formatValueAsText(args),
    argumentsSummary: summarizeArguments(args),
    isFailed: success === false,
    hasChangedNothing: output?.['nothingChanged'] === true,
  };
}

/** Calls of the same function that follow each other. */
export function groupRecords(
  records: readonly FunctionCallRecordSummary[],
): { functionName: string; records: FunctionCallRecordSummary[] }[] {
  const groups: { functionName: string; records: FunctionCallRecordSummary[] }[] = [];
  for (const record of records) {
    const last = groups.at(-1);
    if (last?.functionName === record.functionName) last.records.push(record);
    else groups.push({ functionName: record.functionName, records: [record] });
  }
  return groups;
}
