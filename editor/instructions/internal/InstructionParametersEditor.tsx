/*
 * Edits the parameters of an instruction in place, together with its inverted and awaited flags.
 * As React can't see such changes, each write goes through change, which then calls refresh to
 * update the parameters and force a render that reads the instruction again. Two refs track the
 * user: wasTouched records any pointer or key press inside the fields, and hasChanged, owned by
 * the parent, records that a write followed one. Opening the events of a function asks for
 * confirmation only once hasChanged is set.
 */
import type { InstructionMetadata } from '@core/library';
import { hasEventsFunctionContextParameter } from '@editor/extensions/functionTypes';
import { getTutorialIdsForInstructionType } from '@editor/objects/suggestedTutorials';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { isAbsoluteHttpUrl } from '@foundation/helpLinks';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpIconButton } from '@ui/buttons/HelpButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Toggle } from '@ui/fields/Toggle';
import { EditIcon } from '@ui/icons/icons';
import { ScrollView } from '@ui/layout/ScrollView';
import { ListIcon } from '@ui/lists/ListIcon';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Text } from '@ui/text/Text';
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { getSwitchableTypeIdentifier } from '../catalogue/CatalogueEntry';
import { getObjectParameterIndex } from '../catalogue/enumerateInstructions';
import type { InstructionEditorProps } from '../InstructionEditorProps';
import { ParameterFields } from '../parameters/internal/ParameterFields';
import type { ExtensionEditorCallbacks } from '../parameters/ParameterFieldProps';
import { getParameters } from '../parameters/parameterLookups';
import { updateInstructionParameters } from '../parameters/setUpInstructionParameters';
import { instructionPreferences } from '../preferences';

interface InstructionParametersEditorProps
  extends Pick<InstructionEditorProps, 'instruction' | 'isCondition' | 'projectScopedContainersAccessor'>,
    Pick<ExtensionEditorCallbacks, 'openEventsBasedEntityPropertyEditorDialog'> {
  /** The chosen object, whose parameter needs no field. */
  objectName: string | null;
  focusToken: number | null;
  /** Set as soon as the user has changed something. */
  hasChanged: RefObject<boolean>;
  /**
   * Called with the instruction's type once the user may leave this editor, either with nothing
   * changed or after confirming.
   */
  openInstructionOrExpression: (type: string) => void;
}

/** Shows an instruction that has a type, with a field for each parameter. Changes go straight into it. */
export function InstructionParametersEditor(props: InstructionParametersEditorProps) {
  const { instruction, isCondition, hasChanged, projectScopedContainersAccessor: accessor } = props;
  const forceUpdate = useForceUpdate();
  const { showConfirmation } = useAlertDialogs();
  const type = instruction.getType();
  const metadata = getInstructionMetadata(type, isCondition);
  // When the object is gone, its field shows so that it can be corrected.
  const objects = accessor.get().getObjectsContainersList();
  // Null when no object was chosen or when its name matches neither an object nor a group.
  // Everything below uses this value instead of the prop, so a missing object also brings its
  // field back.
  const objectName =
    props.objectName && objects.hasObjectOrGroupNamed(props.objectName) ? props.objectName : null;

  // The update must come before the render, so that the fields show the parameters as
  // updateInstructionParameters leaves them. The callback keeps its identity, which lets the
  // effect below leave it out of its dependencies.
  const refresh = useStableCallback(() => {
    updateInstructionParameters(accessor, instruction, isCondition, objectName);
    forceUpdate();
  });
  // A layout effect runs before the browser paints, so the user doesn't see the parameters as they
  // were before the update. It runs again when the instruction is replaced, when its type changes
  // in place or when the object differs.
  useLayoutEffect(() => refresh(), [instruction, type, objectName]);

  /** Fields also fill in what there is no choice about. */
  const wasTouched = useRef(false);
  // Attached to the capture phase, so it runs before the handlers of the fields inside, and a
  // write made by that same key or press already counts as the user's. The flag is never set back
  // while this component is mounted.
  const touch = () => {
    wasTouched.current = true;
  };
  // Every write made here has to pass through this. A field that fills in its own value before the
  // user has touched anything is written and refreshed, but leaves hasChanged alone, so no
  // confirmation is asked for later.
  const change = (write: () => void) => {
    write();
    if (wasTouched.current) hasChanged.current = true;
    refresh();
  };
  // With no changes the check short-circuits and no dialog appears. If the user declines, nothing
  // happens and the changes stay in the instruction.
  const openFunction = async () => {
    const isConfirmed =
      !hasChanged.current ||
      (await showConfirmation({
        title: msg('Discard changes?'),
        message: msg(
          "You've made some changes here. Are you sure you want to discard them and open the function?",
        ),
      }));
    if (isConfirmed) props.openInstructionOrExpression(type);
  };

  const parameters = getParameters(metadata);
  // Index i here belongs to index i in parameters and in the instruction, and onChange relies on
  // that. The strings are read again on each render, which is how a refresh reaches the fields.
  const values = parameters.map((_, index) => instruction.getParameter(index).getPlainString());
  return (
    <ScrollView id="object-instruction-parameters" autoHideScrollbar style={{ padding: '0 4px' }}>
      <InstructionHeader type={type} metadata={metadata} />
      <div
        // Switching to another variant must not take the focus from the field that the user went to.
        key={getSwitchableTypeIdentifier(type)}
        id="instruction-parameters-container"
        style={{ display: 'flex', flexDirection: 'column', gap: 12, marginTop: 12 }}
        onPointerDownCapture={touch}
        onKeyDownCapture={touch}
      >
        <ParameterFields
          parameters={parameters}
          values={values}
          onChange={(index, value) => {
            // Compares with the instruction as it is now, not with the values of the last render.
            // Without this check, a field reporting the value it already has would cause a
            // refresh, and could mark the instruction as changed.
            if (value !== instruction.getParameter(index).getPlainString())
              change(() => instruction.setParameter(index, value));
          }}
          hiddenIndex={objectName ? getObjectParameterIndex(metadata) : undefined}
          focusToken={props.focusToken}
          instruction={instruction}
          instructionMetadata={metadata}
          projectScopedContainersAccessor={accessor}
          onInstructionTypeChanged={refresh}
          openEventsBasedEntityPropertyEditorDialog={props.openEventsBasedEntityPropertyEditorDialog}
        />
        {isCondition && (
          <Toggle
            label={t('Invert condition')}
            labelPosition="right"
            toggled={instruction.isInverted()}
            onToggle={(_event, isInverted) => change(() => instruction.setInverted(isInverted))}
          />
        )}
        {metadata.isOptionallyAsync() && (
          <Toggle
            label={t('Wait for the action to end before executing the actions (and subevents) following it')}
            labelPosition="right"
            toggled={instruction.isAwaited()}
            onToggle={(_event, isAwaited) => change(() => instruction.setAwaited(isAwaited))}
          />
        )}
        {hasEventsFunctionContextParameter(metadata) && (
          <FlatButton
            leftIcon={<EditIcon />}
            label={isCondition ? t('Edit this condition events') : t('Edit this action events')}
            onClick={openFunction}
          />
        )}
      </div>
    </ScrollView>
  );
}

/**
 * Shows what the instruction does, with its help, deprecation notice and tutorials, or only a
 * warning when its type has no usable metadata. The description falls back to the full name when
 * it is empty.
 */
function InstructionHeader({ type, metadata }: { type: string; metadata: InstructionMetadata }) {
  // Read before the early return below, since React needs the same hooks to run on every render.
  const deprecationWarning = usePreference(instructionPreferences.showDeprecatedInstructionWarning);
  if (vn.MetadataProvider.isBadInstructionMetadata(metadata))
    return (
      <NoticeMessage kind="warning">
        {t('"{type}" is unknown: the extension that provides it may be missing. It is kept as it is.', {
          type,
        })}
      </NoticeMessage>
    );
  // May be empty, in which case the notice says just "Deprecated". The notice needs hidden
  // metadata and a preference other than "no"; the rest of the header doesn't depend on either.
  const deprecationMessage = metadata.getDeprecationMessage();
  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
      <div style={{ display: 'flex', alignItems: 'flex-start', gap: 12, paddingTop: 3 }}>
        {metadata.getIconFilename() && <ListIcon iconSize={24} src={metadata.getIconFilename()} />}
        <Text noMargin style={{ flex: 1, whiteSpace: 'pre-wrap', paddingTop: 2 }}>
          {metadata.getDescription() || metadata.getFullName()}
        </Text>
        {isAbsoluteHttpUrl(metadata.getHelpPath()) && (
          <HelpIconButton size="small" helpPagePath={metadata.getHelpPath()} />
        )}
      </div>
      {deprecationWarning !== 'no' && metadata.isHidden() && (
        <NoticeMessage kind="warning">
          {deprecationMessage ? `${t('Deprecated:')} ${deprecationMessage}` : t('Deprecated')}
        </NoticeMessage>
      )}
      <TutorialHints tutorialIds={getTutorialIdsForInstructionType(type)} />
    </div>
  );
}
