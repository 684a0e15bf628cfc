/*
 * Lets the user edit one parameter of an instruction, or one field of an event's sentence, in a
 * popover on the sheet. InlineEditor reads the inlineEditing state, and InlineField picks the
 * field component for it. Each change goes through changeInlineValue at once, while
 * commitInlineValue and closeInlineEditor decide what becomes of the typed value. Enter, a press
 * elsewhere, Escape, a commit of typing and an unmount each end in one of these two operations.
 */
import type {
  ParameterFieldHandle,
  ParameterFieldProps,
} from '@editor/instructions/parameters/ParameterFieldProps';
import { ParameterTypeRegistry } from '@editor/instructions/parameters/ParameterTypeRegistry';
import { instructionPreferences } from '@editor/instructions/preferences';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { mapFor } from '@editor/project/mapFor';
import { usePreference } from '@foundation/preferences/usePreference';
import { AutocompleteField, type AutocompleteFieldHandle } from '@ui/fields/AutocompleteField';
import { typingCommitted } from '@ui/keyboard/commitTyping';
import { useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import type { InlineEditing } from '../model/SheetState';
import { useSheet, useSheetState } from '../model/useSheet';
import { changeInlineValue, closeInlineEditor, commitInlineValue } from '../operations/inlineEditing';
import { InlinePopover } from './InlinePopover';

/** Offers the external events of this scene first. The name of a scene can be typed too. */
function ExternalEventsField(props: ParameterFieldProps) {
  const field = useRef<AutocompleteFieldHandle>(null);
  // The handle passes focus on to the autocomplete field, so that InlineField can focus this
  // component like the registered parameter fields.
  useImperativeHandle(props.ref, () => ({ focus: (options) => field.current?.focus(options) }));
  const { project, layout, externalEvents } = props.projectScopedContainersAccessor.getScope();
  // The external events being edited are left out of the list, so they aren't offered as a link to
  // themselves.
  const others = mapFor(0, project.getExternalEventsCount(), (index) =>
    project.getExternalEventsAt(index),
  ).filter((each) => each !== externalEvents);
  // Splits the others by their associated layout: in a scene "Level", those associated with
  // "Level" come before the separator and the rest after it.
  const choices = (areOfThisScene: boolean) =>
    others
      .filter((each) => (each.getAssociatedLayout() === layout?.getName()) === areOfThisScene)
      .map((each) => ({ text: each.getName(), value: each.getName() }));
  return (
    <AutocompleteField
      ref={field}
      id="external-events-field"
      margin="none"
      fullWidth
      value={props.value}
      onChange={props.onChange}
      onApply={props.onApply}
      onRequestClose={props.onRequestClose}
      dataSource={[...choices(true), { type: 'separator' }, ...choices(false)]}
    />
  );
}

function InlineField({
  editing,
  ...handlers
}: {
  editing: InlineEditing;
  onApply(): void;
  onRequestClose(): void;
}) {
  const sheet = useSheet();
  // The instruction and the event are changed in place, so their identity tells React nothing.
  // Subscribing to the revision renders the field again, and its value is then read afresh.
  useSheetState((state) => state.revision);
  const field = useRef<ParameterFieldHandle>(null);
  // Runs once per mount. Moving to another parameter focuses its field because the key from getKey
  // mounts a new one.
  useEffect(() => {
    // The popper is only positioned after its first render: focusing before that would scroll the page.
    const timer = setTimeout(() => field.current?.focus({ selectAll: true }));
    return () => clearTimeout(timer);
  }, []);

  const { editEventsFunctionParameter, openEventsBasedEntityPropertyEditorDialog } = sheet.props;
  const shared = {
    ...handlers,
    ref: field,
    isInline: true,
    projectScopedContainersAccessor: sheet.getAccessor(editing.event),
    // Each keystroke goes to the sheet's operations and not to a local state, so the value shown
    // is the one read back from the event or instruction.
    onChange: (value: string) => changeInlineValue(sheet, editing, value),
    editEventsFunctionParameter,
    openEventsBasedEntityPropertyEditorDialog,
  };
  if (editing.kind === 'eventField') {
    const { type, expressionTypeExtraInfo, newVariableType, get } = editing.field;
    // External events are handled here and bypass the registry, as their list depends on the scene
    // being edited.
    const Field =
      type === 'externalEvents' ? ExternalEventsField : ParameterTypeRegistry.getParameterComponent(type);
    return <Field {...shared} {...{ expressionTypeExtraInfo, newVariableType }} value={get()} />;
  }

  const { instruction, isCondition, parameterIndex } = editing;
  const instructionMetadata = getInstructionMetadata(instruction.getType(), isCondition);
  // An index past the parameters that the metadata describes has no type to choose a field by, so
  // nothing is drawn: with 3 parameters, index 3 stops here.
  if (parameterIndex >= instructionMetadata.getParametersCount()) return null;
  const parameterMetadata = instructionMetadata.getParameter(parameterIndex);
  const Field = ParameterTypeRegistry.getParameterComponent(parameterMetadata.getType(), parameterMetadata);
  return (
    <Field
      {...shared}
      {...{ instruction, instructionMetadata, parameterMetadata, parameterIndex }}
      value={instruction.getParameter(parameterIndex).getPlainString()}
    />
  );
}

/**
 * Identifies what is edited by its pointer plus the parameter index or the field type. Going from
 * parameter 0 to 2 of one instruction changes the key, so the popover and its field start anew
 * instead of keeping the old field's state.
 */
const getKey = (editing: InlineEditing) =>
  editing.kind === 'parameter'
    ? `${editing.instruction.ptr} ${editing.parameterIndex}`
    : `${editing.event.ptr} ${editing.field.type}`;

/** The popover of the parameter, or of the part of an event's sentence, that is being edited. */
export function InlineEditor() {
  const sheet = useSheet();
  const editing = useSheetState((state) => state.inlineEditing);
  const escapeBehavior = usePreference(instructionPreferences.eventsSheetCancelInlineParameter);
  // A commit of typing records the value but leaves the editor open, so the user can go on typing.
  useEffect(() => typingCommitted.subscribe(() => commitInlineValue(sheet)), [sheet]);
  // The sheet can go away without a press elsewhere, with its pop-out window: what was typed is applied then too.
  useLayoutEffect(
    () => () => {
      // The state is read at cleanup time, since the value from the render could be outdated. The
      // event may have been deleted along with the sheet's content, and then it must not be
      // touched.
      if (sheet.store.getState().inlineEditing?.event.isAlive) closeInlineEditor(sheet);
    },
    [sheet],
  );
  if (!editing) return null;
  // Escape follows the user's preference for a parameter. For a field of an event it cancels,
  // unless the field asks to keep what was typed.
  const shouldCancel =
    editing.kind === 'parameter' ? escapeBehavior === 'cancel' : !editing.field.keepsOnEscape;
  const handlers = {
    onApply: () => closeInlineEditor(sheet),
    // Only this way out can cancel; onApply passes no options, so it doesn't ask for a cancel.
    onRequestClose: () => closeInlineEditor(sheet, { shouldCancel }),
  };
  return (
    <InlinePopover key={getKey(editing)} anchorEl={editing.anchorEl} {...handlers}>
      <InlineField editing={editing} {...handlers} />
    </InlinePopover>
  );
}
