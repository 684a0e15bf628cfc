/*
 * Shows the two choosing steps of the instruction editor in a small popover, without the
 * parameters. As long as no object is chosen, it lists objects and free instructions, and choosing
 * an object replaces that list with the object's own instructions. Either list ends in submit,
 * which completes the instruction in place before the host hears of it. Pasting is left to the
 * host.
 */
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { t } from '@foundation/i18n';
import Popover from '@mui/material/Popover';
import { TextButton } from '@ui/buttons/TextButton';
import { PasteIcon } from '@ui/icons/icons';
import { Row } from '@ui/layout/Row';
import type { InstructionEditorProps } from './InstructionEditorProps';
import { InstructionOrObjectSelector } from './internal/InstructionOrObjectSelector';
import { ObjectInstructionSelector } from './internal/ObjectInstructionSelector';
import { useInstructionEditorState } from './internal/useInstructionEditorState';
import { setUpInstructionParameters } from './parameters/setUpInstructionParameters';

/**
 * The flag is left out because the menu serves only for adding, so the component sets it itself.
 */
export interface InstructionEditorMenuProps extends Omit<InstructionEditorProps, 'isNewInstruction'> {
  anchorEl: HTMLElement;
  canPasteInstructions: boolean;
  onPasteInstructions: () => void;
}

/** Adds a condition or an action quickly: it is submitted as soon as it is chosen, with its default parameters. */
export function InstructionEditorMenu(props: InstructionEditorMenuProps) {
  const { instruction, isCondition, projectScopedContainersAccessor } = props;
  // The state hook and both selectors expect the props of the full editor, so the flag is added
  // here for all of them.
  const editor = { ...props, isNewInstruction: true };
  const state = useInstructionEditorState(editor);
  // The order matters: the type is set first, the parameters are then set up from its metadata,
  // and onSubmit comes last, so the host gets a complete instruction. For an instruction without
  // an object, chosenObjectName is null. With Coin chosen, a condition on the x position ends up
  // with "Coin", "=" and an empty value.
  const submit = (type: string) => {
    instruction.setType(type);
    const metadata = getInstructionMetadata(type, isCondition);
    setUpInstructionParameters(
      projectScopedContainersAccessor,
      instruction,
      metadata,
      state.chosenObjectName,
    );
    props.onSubmit();
  };

  return (
    <Popover
      open
      anchorEl={props.anchorEl}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      onClose={props.onCancel}
    >
      <div
        style={{
          display: 'flex',
          boxSizing: 'border-box',
          width: 400,
          maxWidth: '100%',
          height: 400,
          padding: 8,
        }}
      >
        {state.chosenObjectName ? (
          <ObjectInstructionSelector editor={editor} state={state} focusOnMount onChoose={submit} />
        ) : (
          <InstructionOrObjectSelector
            editor={editor}
            state={state}
            focusOnMount
            onChooseInstruction={submit}
            onChooseObject={state.chooseObject}
          />
        )}
      </div>
      <Row noMargin justifyContent="flex-end">
        <TextButton
          icon={<PasteIcon />}
          label={isCondition ? t('Paste condition(s)') : t('Paste action(s)')}
          disabled={!props.canPasteInstructions}
          onClick={props.onPasteInstructions}
        />
      </Row>
    </Popover>
  );
}
