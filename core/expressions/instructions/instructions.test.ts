/*
 * Tests the validation of instructions, their sentences and the switching between variable
 * instructions. The instructions are written in a short notation, which write turns into an
 * instruction with its metadata. All tests use one project, in the scope of its Shore layout.
 */
import { expect, test } from 'vitest';
import { EventsScope } from '../../events/EventsScope';
import { Instruction } from '../../events/Instruction';
import { Variable } from '../../model/variables/Variable';
import { buildProjectWithUses } from '../../testing/richUses';
import { JsPlatform } from '../../vocabulary/JsPlatform';
import { findInstructionMetadata } from './findInstructionMetadata';
import { InstructionSentenceFormatter } from './InstructionSentenceFormatter';
import { InstructionValidator } from './InstructionValidator';
import { VariableInstructionSwitcher } from './VariableInstructionSwitcher';

const project = buildProjectWithUses();
const { containers } = new EventsScope({ project, layout: project.getLayout('Shore') });

/** `SetX Gull|=|5`. */
function write(text: string) {
  // Only the first space separates, so values can contain spaces, as in 'SetNumberVariable
  // Score|=|1 +'. A bar at the end adds an empty value: 'ShowLayer |' has two empty ones.
  const [type = ''] = text.split(' ');
  const instruction = new Instruction();
  instruction.setType(type);
  instruction.parameters.push(...text.slice(type.length + 1).split('|'));
  const metadata = findInstructionMetadata(type);
  if (!metadata) throw new Error(`Nobody declares ${type}.`);
  return { instruction, metadata };
}

// Each row lists the indexes of the wrong parameters. In 'SetX Nobody|is|Nobody.X()' these are the
// object, the operator and the expression. For ShowLayer, an unknown layer is wrong but an empty
// one isn't, and Gull, which suits SetX, doesn't suit Harbor::Boat::Load.
test.each([
  ['SetX Gull|=|Keeper.X()', []],
  ['SetX Animals|+|Score', []],
  ['SetX Nobody|is|Nobody.X()', [0, 1, 2]],
  ['SetNumberObjectVariable Gull|Hunger|=|1', []],
  ['SetNumberObjectVariable Gull|Thirst|=|1', [1]],
  ['SetNumberVariable Score|=|1 +', [2]],
  ['SetStringVariable PlayerName|=|"Ada"', []],
  ['Harbor::Floating::SetSpeed Gull|Floating|1|2|=|5|', []],
  ['Harbor::Floating::SetSpeed Gull|Glow|1|2|=|5|', [1]],
  ['Harbor::Boat::Load Gull|1|', [0]],
  ['ShowLayer |"Cellar"', [1]],
  ['ShowLayer |', []],
  ['Harbor::Signal |Boat|"Sky"|"Swell"|"board-1"|"Menu"|image|', []],
  ['Harbor::Signal |Boat|"Sky"|"Swell"|"board-1"|"Menu"|gone.png|', [6]],
])('%s has errors in the parameters %j', (text, expected) => {
  const { instruction, metadata } = write(text);
  const faulty = instruction.parameters.flatMap((_, index) =>
    InstructionValidator.isParameterValid(JsPlatform.get(), containers, instruction, metadata, index)
      ? []
      : [index],
  );
  expect(faulty).toEqual(expected);
});

test('a sentence is made of its words, and the parameters between them', () => {
  const { instruction, metadata } = write('Harbor::Signal |Boat|"Sky"||||');
  const sentence = InstructionSentenceFormatter.get().getAsFormattedText(instruction, metadata);
  // The numbers are the indexes of the parameters, with -1 for fixed texts. The empty text that
  // splitting leaves after the last parameter is dropped.
  expect(sentence.items.map((piece) => [piece.getString(), piece.getUserData()])).toEqual([
    ['Signal to ', -1],
    ['Boat', 1],
    [' on ', -1],
    ['"Sky"', 2],
  ]);
});

test('an instruction suits its variable, and drops the operator that others have', () => {
  const { instruction } = write('SetNumberVariable Settings.Music|+|1');
  // This is a function because the type has to be found again after the instruction has changed.
  const typeOf = () =>
    VariableInstructionSwitcher.getVariableTypeFromParameters(JsPlatform.get(), containers, instruction);
  expect(typeOf()).toBe(Variable.Boolean);
  VariableInstructionSwitcher.switchBetweenUnifiedInstructionIfNeeded(
    JsPlatform.get(),
    containers,
    instruction,
  );
  // The + doesn't suit the boolean instruction and is cleared, while the variable and the 1 stay.
  expect([instruction.type, ...instruction.parameters]).toEqual([
    'SetBooleanVariable',
    'Settings.Music',
    '',
    '1',
  ]);
  instruction.parameters[0] = 'Unheard';
  // A variable that nobody declares gives Unknown instead of an exception.
  expect(typeOf()).toBe(Variable.Unknown);
});
