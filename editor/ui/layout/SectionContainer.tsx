import { t } from '@foundation/i18n';
import { type CSSProperties, type ReactNode, type Ref, useContext } from 'react';
import { TextButton } from '../buttons/TextButton';
import { Chip } from '../chips/Chip';
import { RecordBoundary, Records } from '../errors/RecordBoundary';
import { BackIcon } from '../icons/icons';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';
import { useWindowSize } from '../window/useWindowSize';
import { Column } from './Column';
import { getSurfaceBackgroundColor } from './Surface';

interface SectionContainerProps {
  title?: ReactNode;
  /** Above the title. */
  chipText?: ReactNode;
  /** At the other end of the title's line. */
  titleAdornment?: ReactNode;
  subtitle?: ReactNode;
  /** What everybody should see first, such as urgent announcements. */
  notices?: ReactNode;
  /** Shows a button that leads back. */
  backAction?: () => void;
  /** The content fills the height of the section, and may scroll by itself. */
  flexBody?: boolean;
  noScroll?: boolean;
  /** In pixels. In wider windows, the content is centered. */
  maxWidth?: number;
  style?: CSSProperties;
  /** Stays in view below the content. */
  footer?: ReactNode;
  /** The element that scrolls. */
  ref?: Ref<HTMLDivElement>;
  children: ReactNode;
}

/** The scrolling frame of a section of the home page. */
export function SectionContainer(props: SectionContainerProps) {
  const { title, subtitle, flexBody, footer } = props;
  const { isMobile } = useWindowSize();
  const theme = useContext(UiThemeContext);
  const side = isMobile ? 5 : 20;
  const surface = { backgroundColor: getSurfaceBackgroundColor(theme, 'dark') };
  return (
    <div style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0 }}>
      <div
        ref={props.ref}
        style={{
          flex: 1,
          minHeight: 0,
          boxSizing: 'border-box',
          overflowX: 'clip',
          overflowY: props.noScroll ? 'clip' : 'auto',
          padding: `${isMobile ? 10 : 20}px ${side}px 0`,
          ...(props.maxWidth && { paddingInline: `max(${side}px, (100% - ${props.maxWidth}px) / 2)` }),
          ...(flexBody && { display: 'flex' }),
          ...surface,
          ...props.style,
        }}
      >
        <Column expand={flexBody} useFullHeight={flexBody} noOverflowParent>
          {props.notices}
          {props.backAction && (
            <div style={{ marginBottom: 8 }}>
              <TextButton
                edge="start"
                icon={<BackIcon fontSize="small" />}
                label={t('Back')}
                onClick={props.backAction}
              />
            </div>
          )}
          {(title || subtitle) && (
            <SectionRow>
              {title && <TitleLine {...props} />}
              {typeof subtitle === 'string' ? <Text noMargin>{subtitle}</Text> : subtitle}
            </SectionRow>
          )}
          <Records>{props.children}</Records>
        </Column>
      </div>
      {footer && <div style={{ flexShrink: 0, padding: `0 ${side}px`, ...surface }}>{footer}</div>}
    </div>
  );
}

const TitleLine = ({ title, chipText, titleAdornment }: SectionContainerProps) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
    <div style={{ flex: 1, minWidth: 0 }}>
      {chipText && <Chip size="small" label={chipText} style={{ height: 24 }} />}
      <Text size="bold-title" noMargin style={{ overflowWrap: 'anywhere' }}>
        {title}
      </Text>
    </div>
    {titleAdornment}
  </div>
);

/** A part of a section, with space below it. */
export const SectionRow = ({ expand, children }: { expand?: boolean; children: ReactNode }) => (
  <div
    style={{
      display: 'flex',
      flexDirection: 'column',
      paddingBottom: 20,
      ...(expand && { flex: 1, minHeight: 0 }),
    }}
  >
    <RecordBoundary>{children}</RecordBoundary>
  </div>
);
