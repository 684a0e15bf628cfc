import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';

export const icon = 'res/physics32.png';

export type Texts = [name: string, fullName: string, description: string, sentence?: string];
type Place = Pick<InstructionRow, 'group' | 'icon' | 'smallIcon'>;

export const inGroup = (group: string): Place => ({ group, icon });
export const lowerFirst = (text: string): string => text[0]!.toLowerCase() + text.slice(1);

export const number = (label: string, longDescription?: string): ParameterRow => ({
  type: 'expression',
  label,
  longDescription,
});

/** Unless told otherwise, a getter or the method that is named like it implements it. */
export const row = (
  kind: InstructionRow['kind'],
  place: Place,
  [name, fullName, description, sentence]: Texts,
  rest: Partial<InstructionRow> = {},
): InstructionRow => ({
  kind,
  name,
  fullName,
  description,
  sentence,
  ...place,
  ...(kind === 'number' && { icon: place.smallIcon ?? place.icon }),
  call: kind === 'number' ? `get${name}` : lowerFirst(name),
  ...rest,
});
