import type { InstructionMetadata } from '../../metadata/InstructionMetadata';
import { JsPlatform } from '../../vocabulary/JsPlatform';

/** For callers who don't know whether it is a condition or an action. Where both share a type, they take the same. */
export function findInstructionMetadata(type: string): InstructionMetadata | undefined {
  const { actions, conditions } = JsPlatform.get().index;
  return actions.get(type) ?? conditions.get(type);
}
