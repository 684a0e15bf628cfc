import { i18n, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { isValidateKey } from '@ui/keyboard/keys';
import { Text } from '@ui/text/Text';
import { CustomSizeField } from './CustomSizeField';
import { type ResolutionPresetName, resolutionPresets } from './resolutionPresets';

export interface CustomSize {
  width: number | null;
  height: number | null;
}

interface ResolutionOptionsProps {
  selectedOption: ResolutionPresetName;
  onSelectOption: (name: ResolutionPresetName) => void;
  customSize: CustomSize;
  onChangeCustomSize: (size: CustomSize) => void;
  disabled?: boolean;
}

const Tile = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  gap: 6,
  boxSizing: 'border-box',
  padding: '14px 8px 10px',
  border: '1px solid color-mix(in srgb, var(--theme-text-secondary-color) 35%, transparent)',
  borderRadius: 8,
  textAlign: 'center',
  cursor: 'default',
  '&[aria-checked="true"]': {
    borderColor: 'var(--theme-secondary-color)',
    boxShadow: '0 0 0 1px var(--theme-secondary-color)',
  },
  '&[aria-disabled="true"]': { opacity: 0.5 },
  '&:not([aria-disabled="true"]):hover': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
  '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: 2 },
});

const iconHeight = 36;

/** The outline of a screen of that shape. */
function ScreenIcon({ width, height }: { width: number; height: number }) {
  const scale = iconHeight / Math.max(width, height);
  return (
    <div style={{ display: 'flex', alignItems: 'center', height: iconHeight }}>
      <div
        style={{
          width: width * scale,
          height: height * scale,
          boxSizing: 'border-box',
          border: '2px solid var(--theme-text-secondary-color)',
          borderRadius: 3,
        }}
      />
    </div>
  );
}

/** The resolution of the new game. */
export const ResolutionOptions = ({
  selectedOption,
  onSelectOption,
  customSize,
  onChangeCustomSize,
  disabled,
}: ResolutionOptionsProps) => (
  <div
    role="radiogroup"
    aria-label={t('Resolution')}
    style={{
      display: 'grid',
      gridTemplateColumns: 'repeat(auto-fit, minmax(8rem, 1fr))',
      gap: 10,
      // The outline of the tiles.
      padding: 2,
    }}
  >
    {(Object.keys(resolutionPresets) as ResolutionPresetName[]).map((name) => {
      const { label, width, height } = resolutionPresets[name];
      const select = () => {
        if (!disabled && name !== selectedOption) onSelectOption(name);
      };
      return (
        <Tile
          key={name}
          role="radio"
          aria-checked={name === selectedOption}
          aria-disabled={disabled}
          tabIndex={disabled ? -1 : 0}
          onClick={select}
          onKeyDown={(event) => {
            if (event.target === event.currentTarget && isValidateKey(event)) select();
          }}
        >
          <ScreenIcon width={width} height={height} />
          <Text noMargin>{i18n._(label)}</Text>
          {name === 'custom' ? (
            <div style={{ display: 'flex', gap: 8 }}>
              <CustomSizeField
                label={t('W')}
                value={customSize.width}
                defaultValue={width}
                disabled={disabled}
                onChange={(value) => onChangeCustomSize({ ...customSize, width: value })}
              />
              <CustomSizeField
                label={t('H')}
                value={customSize.height}
                defaultValue={height}
                disabled={disabled}
                onChange={(value) => onChangeCustomSize({ ...customSize, height: value })}
              />
            </div>
          ) : (
            <Text noMargin size="body-small" color="secondary">
              {width}x{height}
            </Text>
          )}
        </Tile>
      );
    })}
  </div>
);
