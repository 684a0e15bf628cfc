/*
 * Offers ready-made curves as a grid of buttons, each with a thumbnail and a translated name. A
 * click passes the preset's points to the parent, and the button whose points equal the current
 * ones shows as pressed, so no selection is stored here.
 */
import { type CubicBezierPoints, formatCubicBezier } from '@core/tables/easings';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import { EasingThumbnail } from './EasingThumbnail';

/**
 * Also the curve the dialog starts from when the current value is not a curve. It is declared
 * before `presets`, which uses it.
 */
export const defaultCurve: CubicBezierPoints = [0.25, 0.1, 0.25, 1];

/**
 * The x values lie between 0 and 1, as times must. The y values may leave that range: Wind up goes
 * down to -0.55 and Overshoot up to 1.55.
 */
const presets: [name: MessageDescriptor, points: CubicBezierPoints][] = [
  [msg('Linear'), [0, 0, 1, 1]],
  [msg('Gentle'), defaultCurve],
  [msg('Slow start'), [0.42, 0, 1, 1]],
  [msg('Slow end'), [0, 0, 0.58, 1]],
  [msg('Smooth'), [0.42, 0, 0.58, 1]],
  [msg('Snappy'), [0.15, 1, 0.3, 1]],
  [msg('Dramatic'), [0.85, 0, 0.15, 1]],
  [msg('Hesitate'), [0.1, 0.8, 0.9, 0.2]],
  [msg('Wind up'), [0.35, 0, 0.65, -0.55]],
  [msg('Overshoot'), [0.35, 1.55, 0.65, 1]],
];

interface EasingPresetsProps {
  points: CubicBezierPoints;
  /**
   * Receives the array of the table itself, so the receiver must copy it before changing a
   * coordinate.
   */
  onSelect: (points: CubicBezierPoints) => void;
}

export function EasingPresets({ points, onSelect }: EasingPresetsProps) {
  const { palette, text } = useContext(UiThemeContext);
  return (
    <div style={{ flex: 1, minWidth: 176 }}>
      <Text size="body-small" color="secondary" noMargin>
        {t('Presets')}
      </Text>
      <div style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(80px, 1fr))', gap: 6 }}>
        {presets.map(([name, preset]) => {
          // Compares exactly: [0.42, 0, 1, 1] marks Slow start, while 0.43 as x1 marks nothing.
          const isPressed = preset.every((coordinate, index) => coordinate === points[index]);
          return (
            <ButtonBase
              key={name.id}
              focusRipple
              aria-label={i18n._(name)}
              aria-pressed={isPressed}
              onClick={() => onSelect(preset)}
              style={{
                flexDirection: 'column',
                padding: 4,
                borderRadius: 6,
                border: `1px solid ${isPressed ? palette.primary : text.color.disabled}`,
              }}
            >
              <EasingThumbnail easingName={formatCubicBezier(preset)} height={24} />
              <Text size="body-small" noMargin>
                {i18n._(name)}
              </Text>
            </ButtonBase>
          );
        })}
      </div>
    </div>
  );
}
