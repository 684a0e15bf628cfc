/*
 * Edits a text object: font, size, color, style, alignment, initial text, outline, shadow and line
 * height. The fields read the configuration at each render and write back through `edit`, so there
 * is no local copy to keep in step. Two small components adapt the shared color field and toggle
 * buttons to a plain value and `onChange` pair. Changing the text also asks the host to render
 * again, after the new text is stored.
 */
import type { TextObject } from '@core/library';
import { ResourceSelector } from '@editor/pickers/resources/ResourceSelector';
import { TextValueField } from '@editor/properties/valueFields';
import { msg, t } from '@foundation/i18n';
import { CompactToggleButtons } from '@ui/compactFields/CompactToggleButtons';
import { Checkbox } from '@ui/fields/Checkbox';
import { ColorField } from '@ui/fields/ColorField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import {
  AlignCenter,
  AlignLeft,
  AlignRight,
  ArrowDownToLine,
  ArrowUpToLine,
  FoldVertical,
  type LucideIcon,
} from 'lucide-react';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { NumberField, useConfigurationEdit } from './valueFields';

/**
 * A color as a string, in the form in which the configuration stores it.
 */
interface TextColorFieldProps {
  label: string;
  value: string;
  /**
   * Called only with a color that differs from `value`, so a field that reports its current color
   * doesn't count as an edit.
   */
  onChange(color: string): void;
}

/** Users may type a hexadecimal color, too, or none. */
const TextColorField = ({ label, value, onChange }: TextColorFieldProps) => (
  <ColorField
    floatingLabelText={label}
    disableAlpha
    fullWidth
    color={value}
    onChange={(color) => color !== value && onChange(color)}
  />
);

/**
 * A row of buttons of which one is active, used for both the horizontal and the vertical
 * alignment.
 */
interface AlignmentButtonsProps {
  /**
   * The keys are the values that get stored, and their order is the order of the buttons.
   */
  choices: Record<string, [icon: LucideIcon, tooltip: string]>;
  value: string;
  onChange(value: string): void;
}

/**
 * Holds no selection itself: the active button is the one whose key equals `value`. A value
 * without a matching key leaves them all inactive.
 */
const AlignmentButtons = ({ choices, value, onChange }: AlignmentButtonsProps) => (
  <CompactToggleButtons
    buttons={Object.entries(choices).map(([id, [Icon, tooltip]]) => ({
      id,
      tooltip,
      isActive: id === value,
      // The class name comes from the button, which can then style the icon; the size and stroke
      // are fixed here so that the icons match.
      renderIcon: (className) => <Icon className={className} size={18} strokeWidth={1.75} />,
      // Reports the key even when that button is already active, so a click can't clear the
      // alignment.
      onClick: () => onChange(id),
    }))}
  />
);

/**
 * Expects the live configuration: fields change it as the user edits, and there is no final step
 * here that collects the values.
 */
export function TextObjectEditor(props: ObjectEditorProps<TextObject>) {
  const { objectConfiguration: configuration } = props;
  // The setters below run inside this wrapper, including those of the checkboxes and buttons, so
  // an added field should use it too.
  const edit = useConfigurationEdit(props);
  // The outline and shadow fields stay visible and editable while their checkbox is off: the
  // checkbox only sets a flag and leaves the color, thickness and other values as they are, so
  // turning it on again brings back the same look. The two alignments share the key `center`, but
  // each writes to its own setter. The size and the initial text are committed when the user
  // leaves the field, which keeps half-typed values out of the configuration.
  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <ResponsiveRowStack noMargin>
        <NumberField
          commitOnBlur
          id="text-object-font-size"
          label={t('Size:')}
          value={configuration.getCharacterSize()}
          onChange={(size) => {
            // Drops negative sizes and NaN, which fails the comparison, without reporting an edit.
            // Typing -12 leaves the stored size as it was, while 0 is accepted.
            if (size >= 0) edit(() => configuration.setCharacterSize(size));
          }}
        />
        <TextColorField
          label={t('Color:')}
          value={configuration.getColor()}
          onChange={(color) => edit(() => configuration.setColor(color))}
        />
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin alignItems="center">
        <Checkbox
          label={t('Bold')}
          checked={configuration.isBold()}
          onCheck={(_event, checked) => edit(() => configuration.setBold(checked))}
        />
        <Checkbox
          label={t('Italic')}
          checked={configuration.isItalic()}
          onCheck={(_event, checked) => edit(() => configuration.setItalic(checked))}
        />
        <AlignmentButtons
          value={configuration.getTextAlignment()}
          onChange={(value) => edit(() => configuration.setTextAlignment(value))}
          choices={{
            left: [AlignLeft, t('Left')],
            center: [AlignCenter, t('Center')],
            right: [AlignRight, t('Right')],
          }}
        />
        <AlignmentButtons
          value={configuration.getVerticalTextAlignment()}
          onChange={(value) => edit(() => configuration.setVerticalTextAlignment(value))}
          choices={{
            top: [ArrowUpToLine, t('Top')],
            center: [FoldVertical, t('Middle')],
            bottom: [ArrowDownToLine, t('Bottom')],
          }}
        />
      </ResponsiveRowStack>
      <ResourceSelector
        project={props.project}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        resourceKind="font"
        fullWidth
        canBeReset
        floatingLabelText={t('Choose a font')}
        initialResourceName={configuration.getFontName()}
        onChange={(name) => edit(() => configuration.setFontName(name))}
      />
      <TextValueField
        id="text-object-initial-text"
        commitOnBlur
        fullWidth
        multiline
        rows={8}
        floatingLabelFixed
        floatingLabelText={t('Initial text to display')}
        translatableHintText={msg('Enter the text to be displayed by the object')}
        value={configuration.getText()}
        onChange={(text) => {
          // The text has to be stored before the host is told about the size, because the host's
          // new render reads the configuration. In the other order it could still lay itself out
          // for the old text.
          edit(() => configuration.setText(text));
          props.onSizeUpdated();
        }}
      />
      <Text size="block-title">{t('Outline')}</Text>
      <Checkbox
        label={t('Enabled')}
        checked={configuration.isOutlineEnabled()}
        onCheck={(_event, checked) => edit(() => configuration.setOutlineEnabled(checked))}
      />
      <ResponsiveRowStack noMargin>
        <TextColorField
          label={t('Color')}
          value={configuration.getOutlineColor()}
          onChange={(color) => edit(() => configuration.setOutlineColor(color))}
        />
        <NumberField
          label={t('Thickness')}
          value={configuration.getOutlineThickness()}
          onChange={(value) => edit(() => configuration.setOutlineThickness(value))}
        />
      </ResponsiveRowStack>
      <Text size="block-title">{t('Shadow')}</Text>
      <Checkbox
        label={t('Enabled')}
        checked={configuration.isShadowEnabled()}
        onCheck={(_event, checked) => edit(() => configuration.setShadowEnabled(checked))}
      />
      <ResponsiveRowStack noMargin>
        <NumberField
          label={t('Distance')}
          value={configuration.getShadowDistance()}
          onChange={(value) => edit(() => configuration.setShadowDistance(value))}
        />
        <NumberField
          label={t('Angle')}
          value={configuration.getShadowAngle()}
          onChange={(value) => edit(() => configuration.setShadowAngle(value))}
        />
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        <TextColorField
          label={t('Color')}
          value={configuration.getShadowColor()}
          onChange={(color) => edit(() => configuration.setShadowColor(color))}
        />
        <NumberField
          label={t('Opacity (0 - 255)')}
          value={configuration.getShadowOpacity()}
          onChange={(value) => edit(() => configuration.setShadowOpacity(value))}
        />
      </ResponsiveRowStack>
      <NumberField
        label={t('Blur radius')}
        value={configuration.getShadowBlurRadius()}
        onChange={(value) => edit(() => configuration.setShadowBlurRadius(value))}
      />
      <Text size="block-title">{t('Multiline')}</Text>
      <NumberField
        allowDecimals
        label={t('Line height')}
        value={configuration.getLineHeight()}
        onChange={(value) => edit(() => configuration.setLineHeight(value))}
      />
    </ColumnStack>
  );
}
