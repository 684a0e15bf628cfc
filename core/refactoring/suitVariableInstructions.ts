/*
 * Builds a visitor that hands instructions to the switcher when their type is switchable and a
 * parameter's root name is among those given.
 */
import type { EventsVisitor } from '../events/walkEvents';
import { VariableInstructionSwitcher } from '../expressions/instructions/VariableInstructionSwitcher';
import { rootNameOf } from '../scopes/VariablesContainersList';
import { JsPlatform } from '../vocabulary/JsPlatform';

/** Switches instructions to match the new type of the named variables, properties or parameters. */
export const suitVariableInstructions = (names: ReadonlySet<string>): EventsVisitor => ({
  instruction: (instruction, _isCondition, scope) => {
    // One matching parameter is enough, at whichever position, as the texts are compared without
    // regard to the parameter's kind.
    if (
      VariableInstructionSwitcher.isSwitchableVariableInstruction(instruction.type) &&
      instruction.parameters.some((text) => names.has(rootNameOf(text)))
    )
      VariableInstructionSwitcher.switchBetweenUnifiedInstructionIfNeeded(
        JsPlatform.get(),
        scope.containers,
        instruction,
      );
  },
});
