import type { EventsVisitor } from '../events/walkEvents';
import { VariableInstructionSwitcher } from '../expressions/instructions/VariableInstructionSwitcher';
import { JsPlatform } from '../metadata/JsPlatform';
import { rootNameOf } from '../scopes/VariablesContainersList';

/** Lets instructions suit variables, properties or parameters of certain names, whose type has changed. */
export const suitVariableInstructions = (names: ReadonlySet<string>): EventsVisitor => ({
  instruction: (instruction, _isCondition, scope) => {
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
