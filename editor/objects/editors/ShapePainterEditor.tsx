/*
 * Edits how a shape painter draws: the origin of its coordinates, clearing between frames,
 * outline, fill and anti-aliasing. The component holds no state of its own: fields show what the
 * getters return, and each change calls a setter inside `edit`.
 */
import type { ShapePainterObject } from '@core/library';
import { msg, t } from '@foundation/i18n';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { NumberField, RgbField, useConfigurationEdit } from './valueFields';

/**
 * Expects the live configuration of the object, since the setters modify it in place.
 */
export function ShapePainterEditor(props: ObjectEditorProps<ShapePainterObject>) {
  const { objectConfiguration: painter } = props;
  // The fields depend on a new render after a write, because React doesn't notice a change inside
  // the configuration object.
  const edit = useConfigurationEdit(props);
  // The first checkbox shows the opposite of what is stored: checked means that the coordinates
  // are not absolute, and the two states have a setter each. Number fields with `commitOnBlur`
  // report when the user leaves them, so typing 128 doesn't store 1 and 12 on the way. The values
  // of the anti-aliasing options are stored as they are, so changing one would no longer match
  // existing objects.
  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <Checkbox
        label={t('Draw the shapes relative to the object position on the scene')}
        checked={!painter.areCoordinatesAbsolute()}
        onCheck={(_event, checked) =>
          edit(() => (checked ? painter.setCoordinatesRelative() : painter.setCoordinatesAbsolute()))
        }
      />
      <Checkbox
        label={t('Clear the rendered image between each frame')}
        checked={painter.isClearedBetweenFrames()}
        onCheck={(_event, checked) => edit(() => painter.setClearBetweenFrames(checked))}
      />
      <ResponsiveRowStack noMargin>
        <RgbField
          label={t('Outline color')}
          value={painter.getOutlineColor()}
          onChange={(color) => edit(() => painter.setOutlineColor(color))}
        />
        <NumberField
          commitOnBlur
          label={t('Outline opacity (0-255)')}
          value={painter.getOutlineOpacity()}
          onChange={(value) => edit(() => painter.setOutlineOpacity(value))}
        />
        <NumberField
          commitOnBlur
          label={t('Outline size (in pixels)')}
          value={painter.getOutlineSize()}
          onChange={(value) => edit(() => painter.setOutlineSize(value))}
        />
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        <RgbField
          label={t('Fill color')}
          value={painter.getFillColor()}
          onChange={(color) => edit(() => painter.setFillColor(color))}
        />
        <NumberField
          commitOnBlur
          label={t('Fill opacity (0-255)')}
          value={painter.getFillOpacity()}
          onChange={(value) => edit(() => painter.setFillOpacity(value))}
        />
      </ResponsiveRowStack>
      <SelectField
        fullWidth
        floatingLabelText={t('Anti-aliasing')}
        value={painter.getAntialiasing()}
        onChange={(_event, _index, value) => edit(() => painter.setAntialiasing(value))}
      >
        <SelectOption value="none" label={msg('None')} />
        <SelectOption value="low" label={msg('Low quality')} />
        <SelectOption value="medium" label={msg('Medium quality')} />
        <SelectOption value="high" label={msg('High quality')} />
      </SelectField>
    </ColumnStack>
  );
}
