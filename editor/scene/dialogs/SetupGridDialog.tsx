/*
 * Edits the grid options live: each field writes to the instances editor settings and reads its
 * value back from them. The options are copied when the dialog opens, and Cancel writes that copy
 * back. Apply has no values to write, as they are already in place, and only saves them.
 */
import { edit } from '@editor/project/edits/edit';
import { FlagField, NumberField } from '@editor/properties/valueFields';
import { hexNumberToRgbString, rgbStringToHexNumber } from '@foundation/colors';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColorField } from '@ui/fields/ColorField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

/**
 * Keeps cell sizes above zero. The offsets have no such limit and can be negative.
 */
const smallestCellSize = 0.01;

/**
 * Expands to six keys, such as `gridWidth` and `gridOffsetX`, so `numberField` can't be called for
 * a setting like `gridType`.
 */
type GridNumber = `grid${'Width' | 'Height' | 'Depth' | 'OffsetX' | 'OffsetY' | 'OffsetZ'}`;

/** The canvas shows each change at once. */
export function SetupGridDialog({ onClose }: SceneDialogProps<'setupGrid'>) {
  const editor = useSceneEditor();
  const settings = useSceneEditorState((state) => state.instancesEditorSettings);
  // Must keep the values from before the first change, so it can't be worked out again when
  // `settings` changes.
  const originalGrid = useLazyValue(() => {
    // The settings named here are left out of the copy, so Cancel doesn't reset a zoom or layer
    // selection that changed meanwhile. Any setting that isn't about the grid has to be listed, or
    // Cancel would put it back to its value on opening.
    const { grid, snap, zoomFactor, windowMask, selectedLayer, gameEditorMode, ...gridOptions } = settings;
    return gridOptions;
  });

  // Also runs when the dialog is dismissed, so leaving it in any way but Apply restores the grid.
  const cancel = () => {
    editor.setInstancesEditorSettings(originalGrid);
    onClose();
  };
  // Saving goes through `edit`, so it is reported as a change of the editor settings of this
  // target.
  const apply = () => {
    edit({ kind: 'editorSettings', place: editor.target }, () => editor.saveUiSettings());
    onClose();
  };
  // The computed key makes a partial update: entering 32 for `gridWidth` passes `{ gridWidth: 32
  // }` and leaves the other settings alone. Without a `min`, -Infinity allows any number.
  const numberField = (key: GridNumber, label: string, min = -Infinity) => (
    <NumberField
      label={label}
      min={min}
      value={settings[key]}
      onChange={(value) => editor.setInstancesEditorSettings({ [key]: value })}
    />
  );

  // The canvas has to go on rendering behind this dialog, or the live changes wouldn't be visible.
  // The color is stored as a number but edited as an RGB string, so it is converted in both
  // directions.
  return (
    <Dialog
      open
      title={t('Edit Grid Options')}
      maxWidth="sm"
      exceptionallyStillAllowRenderingInstancesEditors
      onRequestClose={cancel}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={cancel} />,
        <DialogPrimaryButton key="apply" primary label={t('Apply')} onClick={apply} />,
      ]}
    >
      <ColumnStack noMargin>
        <ColorField
          fullWidth
          floatingLabelText={t('Line color')}
          color={hexNumberToRgbString(settings.gridColor)}
          alpha={settings.gridAlpha}
          onChange={(color, gridAlpha) =>
            editor.setInstancesEditorSettings({ gridColor: rgbStringToHexNumber(color), gridAlpha })
          }
        />
        <ResponsiveRowStack noMargin noColumnMargin>
          {numberField('gridWidth', t('Cell width (in pixels)'), smallestCellSize)}
          {numberField('gridHeight', t('Cell height (in pixels)'), smallestCellSize)}
          {numberField('gridDepth', t('Cell depth (in pixels)'), smallestCellSize)}
        </ResponsiveRowStack>
        <ResponsiveRowStack noMargin noColumnMargin>
          {numberField('gridOffsetX', t('X offset (in pixels)'))}
          {numberField('gridOffsetY', t('Y offset (in pixels)'))}
          {numberField('gridOffsetZ', t('Z offset (in pixels)'))}
        </ResponsiveRowStack>
        <FlagField
          label={t('Isometric')}
          value={settings.gridType === 'isometric'}
          onChange={(isIsometric) =>
            editor.setInstancesEditorSettings({ gridType: isIsometric ? 'isometric' : 'rectangular' })
          }
        />
      </ColumnStack>
    </Dialog>
  );
}
