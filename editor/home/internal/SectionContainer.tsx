/*
 * Frames a home section with its title on top and its children below in one column, in a box that
 * scrolls by itself and takes its background from the current theme.
 */
import { Column } from '@ui/layout/Column';
import { getSurfaceBackgroundColor } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useContext } from 'react';

interface SectionContainerProps {
  title: string;
  children: ReactNode;
}

/** The scrolling frame of a section of the home page. */
export function SectionContainer({ title, children }: SectionContainerProps) {
  const { isMobile } = useWindowSize();
  const theme = useContext(UiThemeContext);
  // The box has no padding at its bottom: the space there has to come from the content, such as
  // the 20 pixels below a SectionRow.
  return (
    <div
      style={{
        flex: 1,
        minHeight: 0,
        boxSizing: 'border-box',
        overflowX: 'clip',
        overflowY: 'auto',
        padding: isMobile ? '10px 5px 0' : '20px 20px 0',
        backgroundColor: getSurfaceBackgroundColor(theme, 'dark'),
      }}
    >
      <Column>
        <SectionRow>
          <Text size="bold-title" noMargin style={{ overflowWrap: 'anywhere' }}>
            {title}
          </Text>
        </SectionRow>
        {children}
      </Column>
    </div>
  );
}

/**
 * The padding below parts a row from what follows, so its children need no margin for that.
 */
export const SectionRow = ({ children }: { children: ReactNode }) => (
  <div style={{ display: 'flex', flexDirection: 'column', paddingBottom: 20 }}>{children}</div>
);
