/*
 * Shows the text styles and the layout parts: surfaces, cards, toolbars, a scroll view and a side
 * drawer. Everything is static except the drawer, which has a component of its own to hold its
 * open state. The list of text sizes serves twice, as the samples of the text example and as
 * filler rows for the scroll view.
 */
import { useState } from 'react';
import { FlatButton } from '../../buttons/FlatButton';
import { Card } from '../../layout/Card';
import { MiniToolbar, MiniToolbarText } from '../../layout/MiniToolbar';
import { ResponsiveRowStack } from '../../layout/ResponsiveRowStack';
import { ResponsiveSideDrawer } from '../../layout/ResponsiveSideDrawer';
import { ScrollView } from '../../layout/ScrollView';
import { Surface } from '../../layout/Surface';
import { Toolbar, ToolbarGroup } from '../../layout/Toolbar';
import { Text, type TextSize } from '../../text/Text';
import { Example } from '../Example';

/**
 * The type rejects a misspelt size, but doesn't demand that every size is listed. The sizes are
 * also React keys, so each may appear only once.
 */
const sizes: TextSize[] = [
  'bold-title',
  'title',
  'section-title',
  'block-title',
  'sub-title',
  'body',
  'body2',
  'body-small',
];

/**
 * Keeps the drawer's state apart from `TextAndLayout`, so that opening it doesn't render the other
 * examples again.
 */
function DrawerExample() {
  // The button toggles this, while the drawer can only set it to false through `onClose`.
  const [isOpen, setIsOpen] = useState(false);
  // The fixed height leaves little room for the eight rows and the button, which gives the scroll
  // view something to scroll.
  return (
    <div style={{ display: 'flex', gap: 8, height: 120, flex: 1 }}>
      <ScrollView>
        <FlatButton label="Details" onClick={() => setIsOpen(!isOpen)} />
        {sizes.map((size) => (
          <Text key={size}>A row of a long page</Text>
        ))}
      </ScrollView>
      <ResponsiveSideDrawer open={isOpen} onClose={() => setIsOpen(false)}>
        <Text style={{ padding: 16 }}>Details of what is selected</Text>
      </ResponsiveSideDrawer>
    </div>
  );
}

/**
 * The `as const` on the backgrounds keeps them as literal types. Without it, `background` would be
 * a plain string, too wide for a prop that accepts only certain names.
 */
export const TextAndLayout = () => (
  <>
    <Example title="Text">
      <div>
        {sizes.map((size) => (
          <Text key={size} size={size}>
            {size}: make games without writing code
          </Text>
        ))}
        <Text color="secondary">Secondary</Text>
        <Text color="error">Error</Text>
      </div>
    </Example>
    <Example title="Surface">
      {(['dark', 'medium', 'light'] as const).map((background) => (
        <Surface key={background} background={background} variant="outlined" style={{ padding: '8px 24px' }}>
          <Text>{background}</Text>
        </Surface>
      ))}
    </Example>
    <Example title="Card">
      <ResponsiveRowStack expand noMargin>
        <Card header={<Text size="block-title">Platformer</Text>} background="medium">
          <Text color="secondary">Run, jump and collect.</Text>
        </Card>
        <Card isHighlighted background="dark" padding={16}>
          <Text>Highlighted</Text>
        </Card>
        <Card disabled padding={16}>
          <Text>Disabled</Text>
        </Card>
      </ResponsiveRowStack>
    </Example>
    <Example title="Toolbar">
      <div style={{ flex: 1 }}>
        <Toolbar>
          <ToolbarGroup firstChild>
            <Text>First</Text>
          </ToolbarGroup>
          <ToolbarGroup lastChild>
            <Text>Last</Text>
          </ToolbarGroup>
        </Toolbar>
        <MiniToolbar>
          <MiniToolbarText firstChild>A mini toolbar</MiniToolbarText>
        </MiniToolbar>
      </div>
    </Example>
    <Example title="ScrollView and ResponsiveSideDrawer">
      <DrawerExample />
    </Example>
  </>
);
