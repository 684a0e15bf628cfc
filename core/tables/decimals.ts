/** Numbers with a fraction, as the exact count of their smallest units, in digits: "1.5" with 9 decimals is "1500000000". */

/** Null when the text is no such number, or has more fraction digits. */
export function parseDecimal(text: string, decimals: number): string | null {
  const [, whole = '', fraction = ''] = /^(\d*)\.?(\d*)$/.exec(text.trim()) ?? [];
  if (whole + fraction === '' || fraction.length > decimals) return null;
  return String(BigInt(whole + fraction.padEnd(decimals, '0')));
}

/** With fewer fraction digits, the number is rounded down. */
export function formatDecimal(units: string, decimals: number, maxFractionDigits = decimals): string {
  const digits = units.padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  const shown = fraction.slice(0, maxFractionDigits).replace(/0+$/, '');
  // What is there must not look like nothing.
  const isHidden = !shown && /^0+$/.test(whole);
  return [whole, isHidden ? fraction : shown].filter(Boolean).join('.');
}
