/** Remembers the latest result: callers that pass the same arguments share it. */
export function memoizeLatest<Arguments extends readonly unknown[], Result>(
  compute: (...args: Arguments) => Result,
): (...args: Arguments) => Result {
  let latest: { args: Arguments; result: Result } | undefined;
  return (...args) => {
    if (!latest || args.some((argument, index) => argument !== latest?.args[index]))
      latest = { args, result: compute(...args) };
    return latest.result;
  };
}
