import type { Instruction, InstructionMetadata } from '@core/library';
import { mapVector } from '../mapFor';

/** What an instruction says in the events sheet, as plain string. */
export const getInstructionSentenceText = (instruction: Instruction, metadata: InstructionMetadata): string =>
  mapVector(vn.InstructionSentenceFormatter.get().getAsFormattedText(instruction, metadata), (piece) =>
    piece.getString(),
  ).join('');
