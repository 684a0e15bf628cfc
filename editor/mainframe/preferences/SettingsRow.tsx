/*
 * Lays out a preference as a labelled row and groups rows under a title. A row derives two element
 * ids and hands them down through a context, and the toggle and select wrappers read that context
 * to tie their control to the row's label. A control rendered outside a row gets the empty default
 * context, so its ids are undefined and no label points to it.
 */
import { styled } from '@mui/material/styles';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ComponentProps, createContext, type ReactNode, useContext, useId } from 'react';

/** Ties the control of a row to its label. */
const SettingsRowControlContext = createContext<{ controlId?: string; labelId?: string }>({});

/**
 * The control gets 40% of the width, but a toggle only takes its own size, which leaves the rest
 * to the label. Stacked rows must drop the 40%, because in a column that basis would apply to the
 * height.
 */
const Row = styled('div')({
  display: 'flex',
  alignItems: 'center',
  gap: '4px 16px',
  boxSizing: 'border-box',
  minHeight: 40,
  padding: '4px 8px',
  borderRadius: 6,
  '@media (hover: hover)': {
    '&:hover': { backgroundColor: 'color-mix(in srgb, var(--theme-text-default-color) 6%, transparent)' },
  },
  '& > label': { flex: 1, minWidth: 0 },
  '& > .control': {
    display: 'flex',
    flex: '0 0 40%',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 8,
    minWidth: 0,
  },
  '& > .control:has(.toggleSwitch)': { flexBasis: 'auto' },
  '&.stacked': { flexDirection: 'column', alignItems: 'stretch', '& > .control': { flex: 'none' } },
});

interface SettingsRowProps {
  id?: string;
  label: string;
  /** When, or whether, a change takes effect. */
  note?: string;
  /** The control needs the whole width: it goes below the label. */
  isWide?: boolean;
  /** The control. */
  children: ReactNode;
}

export function SettingsRow({ id, label, note, isWide, children }: SettingsRowProps) {
  const { isMobile } = useWindowSize();
  const generatedId = useId();
  // The id "language" gives "language-control" and "language-label". Without an id, the generated
  // one keeps two rows on the same page from sharing these, while the row element itself stays
  // without an id.
  const baseId = id ?? `settings-row-${generatedId}`;
  const ids = { controlId: `${baseId}-control`, labelId: `${baseId}-label` };
  return (
    <Row id={id} className={isMobile || isWide ? 'stacked' : undefined}>
      <label htmlFor={ids.controlId}>
        <Text id={ids.labelId} noMargin>
          {label}
        </Text>
        {note && (
          <Text noMargin size="body-small" color="secondary">
            {note}
          </Text>
        )}
      </label>
      <div className="control">
        <SettingsRowControlContext value={ids}>{children}</SettingsRowControlContext>
      </div>
    </Row>
  );
}

interface SettingsToggleProps {
  checked: boolean;
  onCheck(checked: boolean): void;
  disabled?: boolean;
}

export function SettingsToggle(props: SettingsToggleProps) {
  const { controlId, labelId } = useContext(SettingsRowControlContext);
  // The input id makes a click on the label reach the toggle. The label id names the text alone,
  // so the note isn't part of the toggle's name.
  return <CompactToggleField {...props} inputId={controlId} ariaLabelledBy={labelId} />;
}

export function SettingsSelect(props: ComponentProps<typeof CompactSelectField>) {
  const { controlId } = useContext(SettingsRowControlContext);
  // The id comes after the spread, so the row's id replaces one passed in the props.
  return <CompactSelectField {...props} id={controlId} />;
}

const Block = styled('section')({ marginBottom: 24, '& > .aside': { padding: '0 8px 4px' } });

interface SettingsBlockProps {
  id?: string;
  title: string;
  header?: ReactNode;
  /**
   * Drawn only if truthy, so callers can pass a condition that ends in false without leaving an
   * empty padded box.
   */
  footer?: ReactNode;
  children: ReactNode;
}

/** Rows under a title. */
export const SettingsBlock = ({ id, title, header, footer, children }: SettingsBlockProps) => (
  <Block id={id} aria-label={title}>
    <div className="aside">
      <Text size="block-title" noMargin>
        {title}
      </Text>
      {header}
    </div>
    {children}
    {footer && <div className="aside">{footer}</div>}
  </Block>
);
