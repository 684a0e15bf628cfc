/*
 * Edits the bounds and two flags of a custom object variant's area. The state holds just the
 * values the user has changed; each render lays them over what the project holds now, and the
 * fields show the result. "Fit to content" feeds the same state as typing does, and "Ok" writes
 * the merged area to the target.
 */
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { FlagField, NumberField } from '@editor/properties/valueFields';
import { i18n, msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { useState } from 'react';
import { useSceneEditor } from '../model/useSceneEditor';
import {
  type Axis,
  axes,
  type Bounds,
  fitAreaToContent,
  readVariantArea,
  type VariantAreaChanges,
  writeVariantArea,
} from '../operations/variantArea';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

/**
 * Looked up by axis and bound in `boundField`. The texts are only marked for translation here and
 * translated while rendering, so they follow the language in use then.
 */
const boundTexts = {
  X: {
    min: { label: msg('Left bound'), error: msg('Left bound should be smaller than right bound') },
    max: { label: msg('Right bound'), error: msg('Right bound should be greater than left bound') },
  },
  Y: {
    min: { label: msg('Top bound'), error: msg('Top bound should be smaller than bottom bound') },
    max: { label: msg('Bottom bound'), error: msg('Bottom bound should be greater than top bound') },
  },
  Z: {
    min: { label: msg('Z min bound'), error: msg('Z min bound should be smaller than Z max bound') },
    max: { label: msg('Z max bound'), error: msg('Z max bound should be greater than Z min bound') },
  },
};

/** Nothing is written before "Ok". */
export function EventsBasedObjectVariantAreaDialog({ onClose }: SceneDialogProps<'variantArea'>) {
  const { target, measurer } = useSceneEditor();
  // Agents can change the rest meanwhile.
  const [changes, setChanges] = useState<VariantAreaChanges>({});
  // Its result isn't needed: the call makes the dialog render again after such edits, and the next
  // line then reads the new values. Without it, "Ok" could write back values from before an edit
  // made elsewhere.
  useEditRevision(['properties', 'extensions']);
  // Derived on each render and not kept in state. If the project goes from a right bound of 100 to
  // 300 while the user has typed -20 on the left, this gives -20 and 300.
  const area = readVariantArea(target, changes);
  // Merges one level deep: a change for `X` replaces the whole `X` entry, so callers have to pass
  // along the bound they don't touch. The updater form builds on the latest state even if several
  // changes come before a render.
  const update = (change: VariantAreaChanges) => setChanges((current) => ({ ...current, ...change }));
  const apply = () => {
    onClose();
    writeVariantArea(target, area);
  };

  // Spreading `changes[axis]` keeps the other bound's change: after -20 for the minimum, typing 50
  // for the maximum gives both. Spreading `area[axis]` instead would freeze a bound the user never
  // touched. When the minimum exceeds the maximum, both fields of the axis show their error. The Z
  // fields follow the merged flag, so ticking "Use 3D rendering" enables them before anything is
  // saved.
  const boundField = (axis: Axis, bound: keyof Bounds) => (
    <NumberField
      label={i18n._(boundTexts[axis][bound].label)}
      errorText={area[axis].min > area[axis].max ? i18n._(boundTexts[axis][bound].error) : undefined}
      min={-Infinity}
      disabled={axis === 'Z' && !area.isRenderedIn3D}
      value={area[axis][bound]}
      onChange={(value) => update({ [axis]: { ...changes[axis], [bound]: value } })}
    />
  );
  // `||` rather than `??`, so that an empty full name falls back to the name as well.
  const objectName = target.eventsBasedObject?.getFullName() || target.eventsBasedObject?.getName();
  const variantName = target.eventsBasedObjectVariant?.getName();

  return (
    <Dialog
      open
      title={t('{0} properties', { 0: variantName ? `${objectName} (${variantName})` : objectName })}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={apply}
      actions={[<DialogPrimaryButton key="ok" primary label={t('Ok')} onClick={apply} />]}
      secondaryActions={[
        <RaisedButton
          key="fit"
          id="fit-area-to-content"
          fullWidth
          label={t('Fit to content')}
          onClick={() => update(fitAreaToContent(measurer.getContentAABB()))}
        />,
      ]}
    >
      <ColumnStack noMargin>
        {axes.map((axis) => (
          <ResponsiveRowStack key={axis} noMargin noColumnMargin>
            {boundField(axis, 'min')}
            {boundField(axis, 'max')}
          </ResponsiveRowStack>
        ))}
        <FlagField
          label={t('Use 3D rendering')}
          value={area.isRenderedIn3D}
          onChange={(isRenderedIn3D) => update({ isRenderedIn3D })}
        />
        <FlagField
          label={t('Expand inner area with parent')}
          value={area.isInnerAreaFollowingParentSize}
          onChange={(isInnerAreaFollowingParentSize) => update({ isInnerAreaFollowingParentSize })}
        />
      </ColumnStack>
    </Dialog>
  );
}
