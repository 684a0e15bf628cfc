/** Numbers with a fraction, as the exact count of their smallest units, in digits: "1.5" with 9 decimals is "1500000000". */

/** Tokens store the count of their decimals in one byte. With a billion of them, the texts below would fill the memory. */
function checkDecimals(decimals: number): void {
  if (!(decimals >= 0 && decimals <= 255)) throw new RangeError(`A token can't have ${decimals} decimals.`);
}

/** Many keypads only have a comma. It is the decimal point, too, unless it may stand between thousands. */
const decimal = /^(\d*)(?:\.|(?<=^0*),|,(?!\d{3}$))?(\d*)$/;

/** Null when the text is no such number, or has more fraction digits. */
export function parseDecimal(text: string, decimals: number): string | null {
  checkDecimals(decimals);
  const [, whole = '', fraction = ''] = decimal.exec(text.trim()) ?? [];
  if (whole + fraction === '' || fraction.length > decimals) return null;
  return String(BigInt(whole + fraction.padEnd(decimals, '0')));
}

/** With fewer fraction digits, the number is rounded down. */
export function formatDecimal(units: string, decimals: number, maxFractionDigits = decimals): string {
  checkDecimals(decimals);
  const digits = units.padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  const shown = fraction.slice(0, maxFractionDigits).replace(/0+$/, '');
  // What is there must not look like nothing.
  const isHidden = !shown && /^0+$/.test(whole);
  return [whole, isHidden ? fraction : shown].filter(Boolean).join('.');
}
