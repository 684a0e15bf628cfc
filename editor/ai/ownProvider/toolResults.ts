/**
 * What the model reads of the results of its tools. It is sent again with each later request, so all is left out that the
 * model has written itself, or has read before. The chat on the screen keeps the whole text.
 */
import type { ChatPart } from '@app/channels';
import { withoutKnownHints } from '@editor/editor-functions/instances/sizeHints';
import type { ScriptFunctionCallRecord } from '@editor/editor-functions/scripts/runEditorScript';
import { parseJsonObject } from '../model/aiRequest';

/** In characters. */
const longestResult = 20_000;

type Result = Record<string, unknown>;

/** What a call has said, without the names, numbers and values that only differ since its arguments do. */
function getGist({ functionName, output }: ScriptFunctionCallRecord): string {
  const { message, objectSizeInfo, ...others } = output;
  const words = String(message).replace(/"[^"\n]*"|= [^,.\n].*|\bid: \S+|[\d.,; -]+/g, ' ');
  return JSON.stringify([functionName, words, Object.values(objectSizeInfo ?? {}), Object.keys(others)]);
}

/** A script that builds a level makes hundreds of calls that end alike: one of them says it for all. */
function summarizeCalls(records: readonly ScriptFunctionCallRecord[]): object[] {
  const summaries = new Map<string, { functionName: string; output: object; moreCallsLikeThis?: number }>();
  for (const [index, record] of records.entries()) {
    const { functionName, success, output } = record;
    const gist = success && !('warnings' in output) ? getGist(record) : String(index);
    const known = summaries.get(gist);
    if (known) known.moreCallsLikeThis = (known.moreCallsLikeThis ?? 0) + 1;
    else summaries.set(gist, success ? { functionName, output } : record);
  }
  return [...summaries.values()];
}

/** The error that has stopped a script repeats the message of the call that has failed. */
function dropRepeatedMessage(output: Result, error: unknown): Result {
  const { message, ...others } = output;
  const reason = typeof message === 'string' && message.replace(/\.$/, '');
  return reason && String((error as Result | undefined)?.['message']).includes(reason) ? others : output;
}

function summarizeScript(result: Result, dropKnownHints: (output: Result) => Result): Result {
  const { functionCallRecords, consoleLogs, returnValue, error, ...others } = result;
  const records = (functionCallRecords as ScriptFunctionCallRecord[]).map((record) => ({
    ...record,
    output: dropKnownHints(record.success ? record.output : dropRepeatedMessage(record.output, error)),
  }));
  return {
    ...others,
    calls: summarizeCalls(records),
    ...((consoleLogs as unknown[] | undefined)?.length && { consoleLogs }),
    ...(returnValue != null && { returnValue }),
    ...(error != null && { error }),
  };
}

/** Several searches find the same entries of the documentation. */
function dropKnownEntries(docs: string, isKnown: (text: string) => boolean): string {
  // Some have several lines.
  const entries = docs.split(/\n(?=- )/);
  const news = entries.filter((entry) => !entry.startsWith('- ') || !isKnown(entry.trim()));
  const count = entries.length - news.length;
  return [...news, ...(count > 0 ? [`(and ${count} that you have read above)`] : [])].join('\n');
}

/** For the chat on the screen, which doesn't show them. */
export const withoutScreenshots = (output: string): string =>
  output.replace(/"jpegBase64":"[^"]*"/g, '"jpegBase64":""');

/** `read` has the earlier results that the model can still see. Screenshots are returned apart. */
export function readToolResult(
  output: string,
  read: readonly string[],
): { text: string; images: ChatPart[] } {
  const isKnown = (text: string): boolean => read.some((each) => each.includes(text));
  const images: ChatPart[] = [];
  const dropKnownHints = (each: Result): Result =>
    withoutKnownHints(each, (hint) => isKnown(JSON.stringify(hint)));
  const parsed = parseJsonObject(output);
  let text = output;
  if (parsed) {
    // The plan is what the model has just sent.
    const { plan: _, ...result } = parsed;
    const isOfScript = Array.isArray(result['functionCallRecords']);
    const shown = isOfScript ? summarizeScript(result, dropKnownHints) : dropKnownHints(result);
    const withoutImages = JSON.parse(JSON.stringify(shown), (key, value) => {
      if (key !== 'jpegBase64' || typeof value !== 'string') return value;
      images.push({ type: 'image_url', image_url: { url: `data:image/jpeg;base64,${value}` } });
      return 'attached below';
    });
    const { success, docs, ...others } = withoutImages;
    // It needs no quotes around it, nor backslashes in it.
    const isDocs = success && typeof docs === 'string' && Object.keys(others).length === 0;
    text = isDocs ? dropKnownEntries(docs, isKnown) : JSON.stringify(withoutImages);
  }
  if (text.length > longestResult)
    text = `${text.slice(0, longestResult)}… (cut after ${longestResult} characters: ask for less at a time)`;
  return { text, images };
}
