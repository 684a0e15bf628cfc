/*
 * Draws the halo around a target and a callout next to it, with an arrow that points back at the
 * target. The placement gives the side and the box of the callout, and the side in turn picks the
 * arrow's edge and rotation. Chips below the sentence pass clicks to the parent or copy a value;
 * the only state kept here is whether a value was just copied.
 */
import { useCopied } from '@foundation/hooks/useCopied';
import { t } from '@foundation/i18n';
import { getPageWidth } from '@foundation/window/pageWidth';
import { styled } from '@mui/material/styles';
import { Halo, type HaloRect, pointingGlide } from '@ui/pointing/Halo';
import type { CopyChip, GuideActionId, GuideStep } from './GuideStep';
import { accent, GuideButton, guideSurface } from './guideStyles';
import { type CalloutSide, placeGuideCallout } from './targets';

/**
 * Lets the pointer through, so that the callout doesn't block the editor beneath it. Its z-index
 * is above the halo's 1410.
 */
const Callout = styled('div')({
  ...guideSurface,
  zIndex: 1415,
  padding: '10px 12px',
  borderRadius: 10,
  pointerEvents: 'none',
  transition: pointingGlide,
  '& > .arrow': {
    position: 'absolute',
    width: 9,
    height: 9,
    background: 'inherit',
    border: 'inherit',
    borderRightWidth: 0,
    borderBottomWidth: 0,
  },
  '& > .chips:not(:empty)': { display: 'flex', flexWrap: 'wrap', gap: 6, marginTop: 8 },
});

const Chip = styled(GuideButton)({ padding: '3px 10px', border: `1px solid ${accent}`, textAlign: 'start' });

/**
 * By where the callout is, seen from the target. The arrow is a square with borders on its top and
 * left, so unrotated its corner points to the top left. Turned by 45 degrees it points up, as a
 * callout below its target needs.
 */
const arrows: Record<CalloutSide, object> = {
  below: { top: -6, rotate: '45deg' },
  above: { bottom: -6, rotate: '225deg' },
  left: { right: -6, rotate: '135deg' },
  right: { left: -6, rotate: '315deg' },
};

function CopyButton({ id, label, value }: CopyChip & { id: string }) {
  // If the clipboard refuses, the label stays, and the value is in the sentence too.
  const { isCopied, copy } = useCopied();
  return (
    <Chip id={id} onClick={() => copy(value)}>
      {isCopied ? t('✓ Copied') : label}
    </Chip>
  );
}

interface GuideCalloutProps {
  step: GuideStep;
  target: HaloRect;
  onAction(id: GuideActionId): void;
  onFillSearch(text: string): void;
}

/** The halo around the target, and the sentence beside it. */
export function GuideCallout({ step, target, onAction, onFillSearch }: GuideCalloutProps) {
  const { side, ...place } = placeGuideCallout(target, getPageWidth(), innerHeight);
  const { action, searchFillValue: value } = step;
  // Aims the arrow's middle at the target's, within the callout's rounded ends. With the callout
  // at 100 and 300 wide, a target at 200 and 40 wide gives 115; a target at 90 and 20 wide gives
  // -5, which becomes 12.
  const towardTarget =
    side === 'below' || side === 'above'
      ? { left: Math.max(12, Math.min(place.width - 22, target.left + target.width / 2 - place.left - 5)) }
      : { top: 'calc(50% - 5px)' };
  // The chips are keyed by their value, so the values within one step must differ.
  return (
    <>
      <Halo id="kelvaro-guide-halo" aria-hidden style={{ ...target, zIndex: 1410, color: accent }} />
      <Callout id="kelvaro-guide-callout" role="status" style={place}>
        <span className="arrow" style={{ ...arrows[side], ...towardTarget }} />
        {step.calloutText}
        <div className="chips">
          {value && (
            <Chip id="kelvaro-guide-fill-search" onClick={() => onFillSearch(value)}>
              {t('Search "{value}"', { value })}
            </Chip>
          )}
          {step.copyChips?.map((chip, index) => (
            <CopyButton
              key={chip.value}
              id={index === 0 ? 'kelvaro-guide-copy' : `kelvaro-guide-copy-extra-${index - 1}`}
              {...chip}
            />
          ))}
          {action && (
            <Chip id={`kelvaro-guide-action-${step.id}`} onClick={() => onAction(action.id)}>
              {action.label}
            </Chip>
          )}
        </div>
      </Callout>
    </>
  );
}
