/*
 * Adapts InstructionOrExpressionSelector to the object held in the editor state, passing on its
 * instructions and reducing the chosen entry to its type. The object's name serves as the key, so
 * choosing another object remounts the list, which also clears the typed search and works out the
 * opened groups afresh.
 */
import { msg, t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import type { InstructionEditorProps } from '../InstructionEditorProps';
import { InstructionOrExpressionSelector } from './InstructionOrExpressionSelector';
import type { InstructionEditorState } from './useInstructionEditorState';

interface ObjectInstructionSelectorProps {
  editor: InstructionEditorProps;
  state: InstructionEditorState;
  focusOnMount: boolean;
  onChoose: (type: string) => void;
  footer?: ReactNode;
}

/** The conditions or actions of the chosen object. */
export function ObjectInstructionSelector({ editor, state, ...props }: ObjectInstructionSelectorProps) {
  // Fills the placeholder of the search bar: for an object named Player, it reads "Search Player
  // conditions" or "Search Player actions".
  const values = { searchPlaceholderObjectName: state.chosenObjectName };
  return (
    <InstructionOrExpressionSelector
      // Another object has other groups to open.
      key={state.chosenObjectName}
      id="object-instruction-selector"
      label={editor.isCondition ? t('Conditions') : t('Actions')}
      entries={state.chosenObjectInstructions}
      selectedType={editor.instruction.getType()}
      iconSize={24}
      searchPlaceholder={
        editor.isCondition
          ? msg('Search {searchPlaceholderObjectName} conditions', values)
          : msg('Search {searchPlaceholderObjectName} actions', values)
      }
      focusOnMount={props.focusOnMount}
      footer={props.footer}
      onChoose={({ type }) => props.onChoose(type)}
    />
  );
}
