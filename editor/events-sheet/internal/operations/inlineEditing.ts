/** Editing one part of a sentence in a popover. The sentence follows at once; closing makes it one undo step. */
import { getObjectParameterIndex } from '@editor/instructions/catalogue/enumerateInstructions';
import { setUpInstructionParameters } from '@editor/instructions/parameters/setUpInstructionParameters';
import { edit } from '@editor/project/edits/edit';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import type { InstructionContext } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import type { InlineEditing, InlineTarget } from '../model/SheetState';
import { editEvent } from './history';

/** The type and all parameters of an instruction: choosing a variable can switch the type, and reset the operator. */
const getTexts = (target: InlineTarget): string[] =>
  target.kind === 'eventField'
    ? [target.field.get()]
    : [target.instruction.type, ...target.instruction.parameters];

function rememberValue(target: InlineTarget): Pick<InlineEditing, 'remember' | 'hasChanged' | 'restore'> {
  let former = getTexts(target);
  return {
    remember() {
      former = getTexts(target);
    },
    hasChanged: () => getTexts(target).some((text, at) => text !== (former[at] ?? '')),
    restore() {
      const [first = '', ...parameters] = former;
      if (target.kind === 'eventField') return target.field.set(first);
      target.instruction.setType(first);
      target.instruction.setParametersCount(parameters.length);
      for (const [index, text] of parameters.entries()) target.instruction.setParameter(index, text);
    },
  };
}

export function openInlineEditor(sheet: Sheet, target: InlineTarget, anchorEl: HTMLElement): void {
  closeInlineEditor(sheet);
  sheet.store.update({ inlineEditing: { ...target, anchorEl, ...rememberValue(target) } });
}

const showDraft = (sheet: Sheet, { event }: InlineEditing, change: () => void) =>
  edit(sheet.editTarget, change, { changed: [event], inProgress: true });

export function changeInlineValue(sheet: Sheet, editing: InlineEditing, value: string): void {
  // Fields report their text when they lose the focus, which may be after a cancel.
  if (sheet.state.inlineEditing !== editing) return;
  showDraft(sheet, editing, () => {
    if (editing.kind === 'eventField') return editing.field.set(value);
    editing.instruction.setParameter(editing.parameterIndex, value);
    vn.VariableInstructionSwitcher.switchBetweenUnifiedInstructionIfNeeded(
      sheet.project.getCurrentPlatform(),
      sheet.getAccessor(editing.event).get(),
      editing.instruction,
    );
  });
}

/** Fills what depends on the edited parameter: the behaviors of another object, the operator of another type. */
function completeParameters(sheet: Sheet, { event, instruction, isCondition }: InstructionContext): void {
  const metadata = getInstructionMetadata(instruction.getType(), isCondition);
  const objectName = instruction.parameters[getObjectParameterIndex(metadata)] ?? null;
  setUpInstructionParameters(sheet.getAccessor(event), instruction, metadata, objectName);
}

function recordValue(sheet: Sheet, editing: InlineEditing): void {
  if (editing.kind === 'parameter') completeParameters(sheet, editing);
  if (!editing.hasChanged()) return;
  editEvent(sheet, editing.event);
  editing.remember();
}

/** Makes what was typed so far a step, to which a cancel returns. */
export function commitInlineValue(sheet: Sheet): void {
  const { inlineEditing } = sheet.state;
  if (inlineEditing) recordValue(sheet, inlineEditing);
}

export function closeInlineEditor(sheet: Sheet, { shouldCancel = false } = {}): void {
  const editing = sheet.state.inlineEditing;
  if (!editing) return;
  // The focus leaves first, so that the field commits what was typed.
  if (editing.anchorEl.isConnected) editing.anchorEl.focus({ preventScroll: true });
  else sheet.focus();
  if (sheet.state.inlineEditing !== editing) return;
  sheet.store.update({ inlineEditing: null });
  if (shouldCancel) {
    showDraft(sheet, editing, editing.restore);
    return;
  }
  recordValue(sheet, editing);
}
