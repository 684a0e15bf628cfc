const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Formats a duration: "1:06", "1:02:05". With `noNullDuration` a short sound never shows "0:00". */
export function formatDurationInSeconds(
  seconds: number,
  { noNullDuration = true }: { noNullDuration?: boolean } = {},
): string {
  // Browsers don't know the length of some sounds.
  if (!Number.isFinite(seconds)) return '–';
  const isLong = seconds >= 3600;
  // Rounded as a whole, so that 59.6 seconds are a minute and not "0:60".
  const total = isLong || noNullDuration ? Math.ceil(seconds) : Math.round(seconds);
  const hours = Math.floor(total / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  const rest = twoDigits(total % 60);
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${rest}` : `${minutes}:${rest}`;
}
