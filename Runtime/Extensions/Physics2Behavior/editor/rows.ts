import type { Parameter } from '@core/tables/parameters';

export const icon = 'res/physics32.png';

export const lowerFirst = (text: string): string => text[0]!.toLowerCase() + text.slice(1);

export const number = (label: string, longDescription?: string): Parameter => ({
  type: 'expression',
  label,
  longDescription,
});
