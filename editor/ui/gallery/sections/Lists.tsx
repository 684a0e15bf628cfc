/*
 * Shows lists, tab buttons, menus, split buttons, a table and placeholders for empty or failed
 * content. One menu template feeds the list rows, the right-click area and the split buttons, so
 * its checkbox entry reads and changes the same state wherever the menu is opened. The right-click
 * menu is opened through a ref, while the other menus get the template builder as a prop and need
 * no handle here.
 */
import { msg } from '@foundation/i18n';
import { useRef, useState } from 'react';
import { FlatButtonWithSplitMenu, RaisedButtonWithSplitMenu } from '../../buttons/buttonsWithSplitMenu';
import { VerticalTabButton } from '../../buttons/VerticalTabButton';
import { AddIcon, DeleteIcon, FolderIcon, InfoIcon } from '../../icons/icons';
import { Surface } from '../../layout/Surface';
import { List } from '../../lists/List';
import { ListIcon } from '../../lists/ListIcon';
import { ListItem } from '../../lists/ListItem';
import { Table } from '../../lists/Table';
import { IconContainer } from '../../media/IconContainer';
import { ContextMenu, type ContextMenuHandle } from '../../menus/ContextMenu';
import type { MenuItemTemplate } from '../../menus/MenuItemTemplate';
import { CenteredEmptyMessage } from '../../status/EmptyMessage';
import { RetryPlaceholder } from '../../status/RetryPlaceholder';
import { Text } from '../../text/Text';
import { drawing } from '../drawing';
import { Example } from '../Example';

export function Lists() {
  // Null until ContextMenu has mounted and filled it, and null again after it unmounts. It is used
  // to open the menu from an event, not during render.
  const menu = useRef<ContextMenuHandle>(null);
  const [isGridShown, setIsGridShown] = useState(true);
  // Holds the name of the chosen row, so at most one of the two rows is selected. Names must be
  // unique here, as they are also the React keys. The other rows do not take part in the
  // selection.
  const [selected, setSelected] = useState('Player');
  // A function rather than a finished array, so that the entries can be built when a menu needs
  // them. Each render makes a new one that closes over the current isGridShown, and a menu holding
  // on to an older one would show an outdated check mark. Entries with an empty click are there
  // for their looks, and "More" nests a submenu within a submenu.
  const buildMenuTemplate = (): MenuItemTemplate[] => [
    { label: 'Rename', accelerator: 'F2', click: () => {} },
    { label: 'Duplicate', accelerator: 'CmdOrCtrl+D', click: () => {} },
    { type: 'separator' },
    {
      label: 'Show the grid',
      type: 'checkbox',
      checked: isGridShown,
      // Flips the value seen by the render that built this template: if the box is checked, a
      // click stores false, and the next render yields a template with checked false for every
      // menu in this section.
      click: () => setIsGridShown(!isGridShown),
    },
    {
      label: 'Move to folder',
      submenu: [
        { label: 'Enemies', click: () => {} },
        { label: 'More', submenu: [{ label: 'Scenery', click: () => {} }] },
      ],
    },
    { label: 'Paste', enabled: false, click: () => {} },
    { label: 'Delete', accelerator: 'Delete', click: () => {} },
  ];

  // The nested items come from a function that returns an array, so each needs its own key. In the
  // table, columnWidths names a width for the first of the two columns and gives none for the
  // second.
  return (
    <>
      <Example title="List and ListItem">
        <Surface background="medium" style={{ width: 300 }}>
          <List>
            {['Player', 'Platform'].map((name) => (
              <ListItem
                key={name}
                primaryText={name}
                leftIcon={<ListIcon src={drawing} iconSize={20} />}
                selected={selected === name}
                onClick={() => setSelected(name)}
                displayMenuButton
                buildMenuTemplate={buildMenuTemplate}
              />
            ))}
            <ListItem primaryText="Disabled" disabled displayRemoveButton />
            <ListItem primaryText="Greyed" isGreyed displayDot dotColor="#d4643c" />
            <ListItem
              primaryText="Coin"
              secondaryText="A thing that can be collected, and that makes a sound when it is."
              secondaryTextSize="body-small"
              secondaryTextLines={2}
              leftIcon={<InfoIcon />}
              displayReloadButton
              reloadButtonTooltip={msg('Load again')}
            />
            <ListItem
              primaryText="Enemies"
              leftIcon={<FolderIcon />}
              autoGenerateNestedIndicator
              initiallyOpen
              renderNestedItems={() => [
                <ListItem key="bat" primaryText="Bat" />,
                <ListItem key="slime" primaryText="Slime" />,
              ]}
            />
          </List>
        </Surface>
        <Surface background="medium" style={{ width: 180, padding: 8 }}>
          <VerticalTabButton
            label="Create"
            isActive
            onClick={() => {}}
            getIcon={(props) => <AddIcon {...props} />}
          />
          <VerticalTabButton
            label="Learn"
            isActive={false}
            onClick={() => {}}
            getIcon={(props) => <InfoIcon {...props} />}
          />
          <VerticalTabButton
            label="Hidden"
            hideLabel
            isActive={false}
            onClick={() => {}}
            getIcon={(props) => <DeleteIcon {...props} />}
          />
        </Surface>
        <IconContainer src={drawing} alt="A diamond" size={24} />
        <IconContainer src={drawing} alt="A diamond" size={32} />
      </Example>
      <Example title="ContextMenu">
        <Surface background="light" style={{ padding: 16 }}>
          <div
            role="group"
            onContextMenu={(event) => {
              // Stops the browser from opening its own context menu over this one.
              event.preventDefault();
              // Pointer coordinates are relative to the viewport, not to the page or the grey
              // area, so the menu has to be placed in the same terms. The optional call does
              // nothing if the ref is still empty.
              menu.current?.open(event.clientX, event.clientY);
            }}
          >
            <Text noMargin>Right click here</Text>
          </div>
        </Surface>
        <ContextMenu ref={menu} buildMenuTemplate={buildMenuTemplate} />
      </Example>
      <Example title="Buttons with a split menu">
        <FlatButtonWithSplitMenu
          label="Preview"
          icon={<AddIcon fontSize="small" />}
          onClick={() => {}}
          buildMenuTemplate={buildMenuTemplate}
        />
        <FlatButtonWithSplitMenu
          label="Primary"
          primary
          onClick={() => {}}
          buildMenuTemplate={buildMenuTemplate}
        />
        <RaisedButtonWithSplitMenu
          label="Add an object"
          onClick={() => {}}
          buildMenuTemplate={buildMenuTemplate}
        />
        <RaisedButtonWithSplitMenu
          label="Disabled"
          disabled
          onClick={() => {}}
          buildMenuTemplate={buildMenuTemplate}
        />
      </Example>
      <Example title="Table">
        <Table
          columns={['Scene', 'Missing objects']}
          columnWidths={['33%']}
          rows={[
            ['Level 1', 'Coin, Door'],
            ['Game over', 'Message'],
          ]}
        />
      </Example>
      <Example title="RetryPlaceholder and CenteredEmptyMessage">
        <RetryPlaceholder onRetry={() => {}}>The list could not be loaded.</RetryPlaceholder>
        <CenteredEmptyMessage>There is nothing here yet.</CenteredEmptyMessage>
      </Example>
    </>
  );
}
