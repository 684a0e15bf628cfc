import type { Instruction } from '@core/library';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { useForceRecompute } from '@foundation/hooks/useForceRecompute';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useCallback, useMemo, useState } from 'react';
import { getSwitchableTypeIdentifier } from '../catalogue/CatalogueEntry';
import { enumerateObjectInstructions, getObjectParameterIndex } from '../catalogue/enumerateInstructions';
import { filterInstructionsForScope } from '../catalogue/filterInstructionsForScope';
import type { InstructionEditorProps } from '../InstructionEditorProps';
import { getParameters } from '../parameters/parameterLookups';
import { updateInstructionParameters } from '../parameters/setUpInstructionParameters';

export type InstructionEditorStep = 'object-or-free-instructions' | 'object-instructions' | 'parameters';
export type SelectorTab = 'objects' | 'free-instructions';

function getObjectName({ instruction, isCondition }: InstructionEditorProps): string | null {
  const index = getObjectParameterIndex(getInstructionMetadata(instruction.getType(), isCondition));
  return (index >= 0 && instruction.getParameter(index).getPlainString()) || null;
}

/** Values carry over where the new type has the same kind of parameter. Elsewhere they would be garbage. */
function changeInstructionType(instruction: Instruction, type: string, isCondition: boolean): void {
  if (getSwitchableTypeIdentifier(instruction.getType()) === type) return;
  const getKinds = (instructionType: string) =>
    getParameters(getInstructionMetadata(instructionType, isCondition)).map((parameter) => {
      const valueType = parameter.getValueTypeMetadata();
      if (valueType.isObject()) return 'object';
      return valueType.isBehavior() ? 'behavior' : `${valueType.getName()}/${valueType.getExtraInfo()}`;
    });
  const oldKinds = getKinds(instruction.getType());
  for (const [index, kind] of getKinds(type).entries())
    if (kind !== oldKinds[index]) instruction.setParameter(index, '');
  instruction.setType(type);
}

/** The choices made so far in the instruction editor's dialog or menu. */
export function useInstructionEditorState(props: InstructionEditorProps) {
  const { instruction, isCondition, isNewInstruction, projectScopedContainersAccessor: accessor } = props;
  const forceUpdate = useForceUpdate();
  const [chosenObjectName, setChosenObjectName] = useState(() =>
    isNewInstruction ? null : getObjectName(props),
  );
  const [tab, setTab] = useState<SelectorTab>(
    isNewInstruction || chosenObjectName ? 'objects' : 'free-instructions',
  );
  const [catalogueToken, reEnumerateInstructions] = useForceRecompute();

  const enumerateForObject = useCallback(
    (objectName: string) => {
      const scope = accessor.getScope();
      const objects = accessor.get().getObjectsContainersList();
      return filterInstructionsForScope(
        enumerateObjectInstructions(isCondition, objects, objectName, scope.project),
        scope,
      );
    },
    [accessor, isCondition],
  );
  const chosenObjectInstructions = useMemo(
    () => (chosenObjectName ? enumerateForObject(chosenObjectName) : []),
    [chosenObjectName, enumerateForObject, catalogueToken],
  );

  const chooseObjectInstruction = (type: string) => {
    changeInstructionType(instruction, type, isCondition);
    forceUpdate();
  };
  return {
    chosenObjectName,
    chosenObjectInstructions,
    tab,
    setTab,
    /** Changes with `reEnumerateInstructions`. */
    catalogueToken,
    /** To be called after an extension was installed, or an object got a behavior. */
    reEnumerateInstructions,
    chooseObjectInstruction,
    chooseInstruction(type: string) {
      chooseObjectInstruction(type);
      setChosenObjectName(null);
    },
    /** The instruction keeps its type if that object can use it too. */
    chooseObject(objectName: string) {
      const listedType = getSwitchableTypeIdentifier(instruction.getType());
      if (
        objectName !== chosenObjectName &&
        !enumerateForObject(objectName).some(({ type }) => type === listedType)
      )
        instruction.setType('');
      // Small windows don't show the parameters, which would do this.
      else updateInstructionParameters(accessor, instruction, isCondition, objectName);
      setChosenObjectName(objectName);
    },
  };
}

export type InstructionEditorState = ReturnType<typeof useInstructionEditorState>;
