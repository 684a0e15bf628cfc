/*
 * Draws the guide's bar, fixed at the bottom of the window, and the small button that calls the
 * guide back. The bar keeps no step of its own: the steps and the current index come in as props,
 * and a click on a dot or an arrow merely reports the wanted index through onGoTo, so the owner
 * must pass the new index back before anything moves. Hiding likewise goes out through onHide.
 * Both components ask useWindowSize whether the window is small and adapt to it.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { useWindowSize } from '@ui/window/useWindowSize';
import type { GuideStep } from './GuideStep';
import { accent, GuideButton, guideSurface } from './guideStyles';

const Glow = styled('span')({
  flex: 'none',
  width: 8,
  height: 8,
  borderRadius: 4,
  background: accent,
  boxShadow: `0 0 6px ${accent}`,
});

const Pill = styled(GuideButton)({
  display: 'flex',
  alignItems: 'center',
  gap: 8,
  flexShrink: 0,
  minWidth: 24,
  height: 24,
  justifyContent: 'center',
  padding: '0 8px',
  fontSize: 13,
  whiteSpace: 'nowrap',
});

/** Brings the guide back. */
export function GuidePill({ onClick }: { onClick(): void }) {
  const label = t('Guide highlights');
  // In a small window only the glow is drawn, so the text moves to the tooltip; aria-label keeps
  // the name for screen readers in both cases.
  const { isMobile } = useWindowSize();
  return (
    <Pill
      id="kelvaro-guide-toggle"
      className="title-bar-non-draggable-part"
      aria-label={label}
      title={isMobile ? label : undefined}
      onClick={onClick}
    >
      <Glow />
      {!isMobile && label}
    </Pill>
  );
}

/**
 * guideSurface supplies the fixed position that left, bottom and zIndex depend on. Left at 50% and
 * a shift back by half its own width centre the bar whatever its width is.
 */
const Capsule = styled('section')({
  ...guideSurface,
  display: 'flex',
  alignItems: 'center',
  gap: 8,
  borderRadius: 999,
  whiteSpace: 'nowrap',
  left: '50%',
  bottom: 14,
  zIndex: 1405,
  height: 38,
  maxWidth: 'calc(100vw - 24px)',
  padding: '0 6px 0 14px',
  transform: 'translateX(-50%)',
});

/**
 * The coloured bar inside is 6px high, and 9px of padding above and below make the 24px, so the
 * clickable area is much taller than what one sees.
 */
const StepDot = styled(GuideButton)({
  height: 24,
  padding: '9px 2px',
  boxSizing: 'border-box',
  '& > span': { display: 'block', height: 6, borderRadius: 3 },
});
const SignButton = styled(GuideButton)({ flex: 'none', width: 26, height: 26, fontSize: 18 });

interface GuideCapsuleProps {
  steps: readonly GuideStep[];
  /**
   * Counts from 0, while the bar displays index + 1: index 0 of seven steps reads "1/7".
   */
  index: number;
  onGoTo(index: number): void;
  onHide(): void;
}

export function GuideCapsule({ steps, index, onGoTo, onHide }: GuideCapsuleProps) {
  // An index outside the list gives an undefined title instead of throwing.
  const title = steps[index]?.title;
  const { isMobile } = useWindowSize();
  // The buttons stay where they are from step to step: a second click on "next" must not hide the guide.
  const titleWidth = `${Math.max(...steps.map((step) => step.title.length))}ch`;
  // Back, next and close each name their column in a grid of three 26px columns. Where back or
  // next is left out, at the first or last step, its column stays empty and close doesn't slide
  // under the pointer. Dots up to the current one take the accent colour: at index 2 the first
  // three do, and the third is the wide one.
  return (
    <Capsule
      // In small windows, the buttons of the panels are at the bottom.
      style={{ marginBottom: isMobile ? 44 : 0 }}
      id="kelvaro-editor-guide"
      aria-label={t('Button guide companion')}
    >
      <Glow />
      <span style={{ color: 'var(--theme-text-secondary-color)' }}>{`${index + 1}/${steps.length}`}</span>
      <strong title={title} style={{ ...textEllipsisStyle, width: titleWidth, maxWidth: 220 }}>
        {title}
      </strong>
      <span style={{ display: 'flex' }}>
        {steps.map((step, each) => (
          <StepDot
            key={step.id}
            aria-label={t('Step {0}', { 0: each + 1 })}
            title={step.title}
            aria-current={each === index && 'step'}
            onClick={() => onGoTo(each)}
          >
            <span
              style={{
                width: each === index ? 18 : 10,
                background: each <= index ? accent : 'var(--theme-text-disabled-color)',
              }}
            />
          </StepDot>
        ))}
      </span>
      <span style={{ display: 'grid', gridTemplateColumns: 'repeat(3, 26px)' }}>
        {index > 0 && (
          <SignButton
            id="kelvaro-guide-back"
            style={{ gridColumn: 1 }}
            aria-label={t('Previous step')}
            onClick={() => onGoTo(index - 1)}
          >
            ‹
          </SignButton>
        )}
        {index < steps.length - 1 && (
          <SignButton
            id="kelvaro-guide-next"
            style={{ gridColumn: 2 }}
            aria-label={t('Next step')}
            onClick={() => onGoTo(index + 1)}
          >
            ›
          </SignButton>
        )}
        <SignButton
          id="kelvaro-guide-close"
          style={{ gridColumn: 3 }}
          aria-label={t('Hide guide')}
          title={t('Hide guide')}
          onClick={onHide}
        >
          ×
        </SignButton>
      </span>
    </Capsule>
  );
}
