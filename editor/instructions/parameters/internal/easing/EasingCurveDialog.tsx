/*
 * Edits one easing curve in a dialog, as a custom curve or, when `namedEasing` is given, as a
 * named easing that can also be renamed, deleted or detached. The handles, the presets and the
 * typed values all change the same `points` state, which the preview then plays. Nothing reaches
 * the parent until a button such as Apply passes on `result`, the points as the text format shows
 * them. Saving a custom curve under a name opens a second, smaller dialog, and the first one stays
 * open behind it.
 */
import { type CubicBezierPoints, formatCubicBezier, parseCubicBezier } from '@core/tables/easings';
import { findNamedEasingWithSamePoints, validateNamedEasingName } from '@editor/project/namedEasings';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { type FieldAutoFocus, TextField } from '@ui/fields/TextField';
import { isValidateKey } from '@ui/keyboard/keys';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useState } from 'react';
import { CubicBezierCurveEditor } from './CubicBezierCurveEditor';
import { CubicBezierValueEditor } from './CubicBezierValueEditor';
import { EasingPresets } from './EasingPresets';
import { EasingPreview } from './EasingPreview';

interface EditedNamedEasing {
  name: string;
  /**
   * Receives the trimmed name, which may equal the old one, along with the curve.
   */
  onApplyNamedEasing: (newName: string, points: CubicBezierPoints) => void;
  onDeleteNamedEasing: () => void;
  /**
   * Left out when there is nothing to detach, which also hides the button.
   */
  onDetachAsCustomCurve?: (points: CubicBezierPoints) => void;
}

interface EasingCurveDialogProps {
  initialPoints: CubicBezierPoints;
  /**
   * Serves both to refuse a name that is taken and to warn about a curve that is already saved.
   */
  existingNamedEasingPointsByName: Record<string, CubicBezierPoints>;
  /** Without it, a custom curve is edited. */
  namedEasing?: EditedNamedEasing;
  onApply: (points: CubicBezierPoints) => void;
  /** Absent where named easings can't be used. */
  onSaveAsNamedEasing?: (name: string, points: CubicBezierPoints) => void;
  onClose: () => void;
}

export function EasingCurveDialog(props: EasingCurveDialogProps) {
  const { namedEasing, existingNamedEasingPointsByName, onSaveAsNamedEasing, onClose } = props;
  const { isMobile } = useWindowSize();
  const { showConfirmation } = useAlertDialogs();
  // `initialPoints` counts only when the dialog mounts. Later changes of the prop don't reset the
  // edit, so the same curve stays on screen after it was saved as a named easing.
  const [points, setPoints] = useState(props.initialPoints);
  // The text that failed to parse, or null. While it is set, `result` is undefined and the curve
  // can't be applied, detached or saved; the drawing and the preview keep the last valid `points`.
  const [invalidValueText, setInvalidValueText] = useState<string | null>(null);
  // Grows by one at each release in the curve editor, which makes the preview play. The initial 0
  // plays nothing.
  const [playToken, setPlayToken] = useState(0);
  const [name, setName] = useState(namedEasing?.name ?? '');
  // 'done' means that the named easing already exists. Closing no longer undoes that, so the
  // button reads Close instead of Cancel.
  const [saveAs, setSaveAs] = useState<'closed' | 'open' | 'done'>('closed');

  // A valid change also drops the invalid text, or the old error would keep blocking the new
  // curve.
  const changePoints = (newPoints: CubicBezierPoints) => {
    setPoints(newPoints);
    setInvalidValueText(null);
  };
  // Rounded as the text shows them.
  const result = invalidValueText === null ? parseCubicBezier(formatCubicBezier(points)) : undefined;
  const existingNames = Object.keys(existingNamedEasingPointsByName);
  // The easing's own name is ignored, or it would clash with itself. This also matters right after
  // a save, when the new name is both in the field and among the existing ones.
  const nameError = validateNamedEasingName(name, { existingNames, ignoredName: namedEasing?.name });

  const apply = () => {
    // With invalid text or a bad name the dialog stays open and nothing is written. For a custom
    // curve the name error is ignored, since no name field is shown.
    if (!result || (namedEasing && nameError)) return;
    if (namedEasing) namedEasing.onApplyNamedEasing(name.trim(), result);
    else props.onApply(result);
    onClose();
  };
  const remove = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Delete named easing'),
      message: msg(
        'Delete this named easing? Events that still use it will keep the name and show a warning.',
      ),
      confirmButtonLabel: msg('Delete'),
      level: 'warning',
    });
    // Declining keeps the dialog open with its edits.
    if (!isConfirmed) return;
    namedEasing?.onDeleteNamedEasing();
    onClose();
  };
  // Passes on the curve as edited here, not as it was stored under the name.
  const detach = () => {
    if (!result) return;
    namedEasing?.onDetachAsCustomCurve?.(result);
    onClose();
  };
  const save = () => {
    // Checked here too, because `onApply` and the key in the name field call this without going
    // through the disabled button.
    if (!result || nameError) return;
    onSaveAsNamedEasing?.(name.trim(), result);
    // Closes only the small dialog. When the parent passes `namedEasing` from now on, the main
    // dialog goes on as the editor of the new easing, with its state kept.
    setSaveAs('done');
  };
  // Clears the name, so that the next opening starts with an empty field.
  const cancelSaveAs = () => {
    setName('');
    setSaveAs('closed');
  };
  // Leads to a warning only: the same curve can still be saved under a second name.
  const duplicateCurveName = findNamedEasingWithSamePoints(points, existingNamedEasingPointsByName);

  return (
    <>
      <Dialog
        open
        id="easing-curve-dialog"
        title={namedEasing ? t('Named easing') : t('Custom easing curve')}
        maxWidth="sm"
        onRequestClose={onClose}
        onApply={apply}
        actions={[
          <FlatButton key="cancel" label={saveAs === 'done' ? t('Close') : t('Cancel')} onClick={onClose} />,
          <DialogPrimaryButton
            key="apply"
            primary
            label={t('Apply')}
            disabled={!!namedEasing && !!nameError}
            onClick={apply}
          />,
        ]}
        secondaryActions={[
          namedEasing && <FlatButton key="delete" label={t('Delete')} onClick={remove} />,
          namedEasing?.onDetachAsCustomCurve && (
            <FlatButton key="detach" label={t('Detach as custom curve')} onClick={detach} />
          ),
          !namedEasing && onSaveAsNamedEasing && (
            <FlatButton
              key="save"
              label={t('Save as named easing...')}
              onClick={() => result && setSaveAs('open')}
            />
          ),
        ]}
      >
        <ColumnStack noMargin>
          {namedEasing && (
            <NoticeMessage kind="info">
              {t('Changing this named easing updates every event that uses it.')}
            </NoticeMessage>
          )}
          {namedEasing && <NamedEasingNameEditor name={name} nameError={nameError} onChangeName={setName} />}
          <div style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: 16 }}>
            <CubicBezierCurveEditor
              points={points}
              size={isMobile ? 240 : 320}
              onChange={changePoints}
              onRelease={() => setPlayToken(playToken + 1)}
            />
            <EasingPresets points={points} onSelect={changePoints} />
          </div>
          <CubicBezierValueEditor
            points={points}
            invalidValueText={invalidValueText}
            onChangePoints={changePoints}
            onInvalidValue={setInvalidValueText}
          />
          <FoldingSection defaultExpanded noMargin>
            <FoldingSectionHeader>
              <Text noMargin>{t('Preview')}</Text>
            </FoldingSectionHeader>
            <FoldingSectionBody>
              <EasingPreview points={points} playToken={playToken} />
            </FoldingSectionBody>
          </FoldingSection>
        </ColumnStack>
      </Dialog>
      {saveAs === 'open' && (
        <Dialog
          open
          id="save-as-named-easing-dialog"
          title={t('Save as named easing')}
          maxWidth="xs"
          onRequestClose={cancelSaveAs}
          onApply={save}
          actions={[
            <FlatButton key="cancel" label={t('Cancel')} onClick={cancelSaveAs} />,
            <DialogPrimaryButton
              key="save"
              id="confirm-save-as-named-easing"
              primary
              label={t('Save')}
              disabled={!!nameError}
              onClick={save}
            />,
          ]}
        >
          {duplicateCurveName && (
            <NoticeMessage kind="warning">
              {t('This curve is already saved as {duplicateCurveName}.', { duplicateCurveName })}
            </NoticeMessage>
          )}
          <NamedEasingNameEditor
            name={name}
            nameError={name.trim() ? nameError : null}
            onChangeName={setName}
            onValidate={save}
            autoFocus="desktopAndMobileDevices"
          />
        </Dialog>
      )}
    </>
  );
}

interface NamedEasingNameEditorProps {
  name: string;
  /**
   * The small dialog passes null while the name is blank, so that no error greets the user before
   * typing; its Save button still follows the real error.
   */
  nameError: MessageDescriptor | null;
  onChangeName: (name: string) => void;
  /**
   * Given only by the small dialog, where the key in the name field saves.
   */
  onValidate?: () => void;
  autoFocus?: FieldAutoFocus;
}

const NamedEasingNameEditor = (props: NamedEasingNameEditorProps) => (
  <TextField
    fullWidth
    floatingLabelText={t('Name')}
    value={props.name}
    errorText={props.nameError && i18n._(props.nameError)}
    autoFocus={props.autoFocus}
    onChange={(_event, text) => props.onChangeName(text)}
    onKeyDown={(event) => {
      if (!props.onValidate || !isValidateKey(event)) return;
      // Or the key would press the button that gets the focus back.
      event.preventDefault();
      props.onValidate();
    }}
  />
);
