/*
 * Shows the settings and the keyboard shortcuts in two tabs, with a search that covers both at
 * once. Each render derives the sections and shortcut areas from the current preferences and turns
 * those of the chosen tab into blocks, which feed the navigation and the tracking of the scroll
 * position. A search text replaces the tab's content by the matches from both, whichever tab is
 * chosen. Only the tab, the search text and one initial preference value are kept as state here.
 */
import { type CommandArea, getShortcut } from '@editor/commands/Command';
import { LiveMcpServerContext } from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { scenePreferences } from '@editor/scene/preferences';
import { isWebGL2Supported } from '@foundation/browser/isWebGL2Supported';
import { msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { getShortcutDisplayName, shortcutPreferences } from '@foundation/preferences/shortcuts';
import { useAllPreferences, usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { VerticalTabButton } from '@ui/buttons/VerticalTabButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Tabs } from '@ui/layout/Tabs';
import { SearchBar } from '@ui/search/SearchBar';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useWindowSize } from '@ui/window/useWindowSize';
import {
  Box,
  Clapperboard,
  Code,
  Gamepad2,
  Grid3x3,
  ListTree,
  type LucideIcon,
  Settings,
} from 'lucide-react';
import { useContext, useState } from 'react';
import { paletteCommands } from '../commands/CommandPalette';
import type { MainFrameProps } from '../MainFrameProps';
import { getPreferencesSections, type PreferencesSection } from './preferencesSections';
import { SettingsBlock, SettingsRow } from './SettingsRow';
import { ShortcutsList } from './ShortcutsList';
import { buildShortcutsListAreas, hasCustomShortcuts, matchesSearch } from './shortcutsListAreas';
import { useScrolledBlock } from './useScrolledBlock';

type PreferencesTab = 'preferences' | 'shortcuts';

/**
 * The record type demands an icon for each command area, so an area added to `CommandArea` doesn't
 * compile until it has one here.
 */
const areaIcons: Record<CommandArea, LucideIcon> = {
  GENERAL: Settings,
  PROJECT: Gamepad2,
  SCENE: Clapperboard,
  SCENE_3D: Box,
  TILEMAP: Grid3x3,
  EVENTS: ListTree,
  DEVELOPER: Code,
};

/**
 * These ids tie three things together: the navigation entry, the block it scrolls to and the
 * element in the page. Build them only with these two functions, or scrolling and highlighting
 * lose their target.
 */
const getSectionBlockId = (name: string): string => `preferences-section-content-${name}`;
const getAreaBlockId = (name: string): string => `preferences-shortcuts-area-${name}`;

/**
 * Without `minHeight: 0` this flex item couldn't become smaller than its content, and the
 * navigation and the content wouldn't scroll separately. The relative position makes the content
 * pane the reference for the offsets of the blocks in it.
 */
const Body = styled('div')({
  display: 'flex',
  flex: 1,
  gap: 12,
  minHeight: 0,
  '& > nav': {
    display: 'flex',
    flexDirection: 'column',
    flex: '0 0 200px',
    gap: 2,
    paddingRight: 12,
    overflowY: 'auto',
    borderRight: '1px solid var(--theme-toolbar-separator-color)',
    '& > *': { flexShrink: 0 },
  },
  '& > .content': { position: 'relative', flex: 1, minWidth: 0, overflowY: 'auto' },
});

interface PreferencesDialogProps extends Pick<MainFrameProps, 'renderProjectsFolderPicker'> {
  onClose(): void;
}

/** Every control stores its preference at once: there is nothing to apply or cancel. */
export function PreferencesDialog({ renderProjectsFolderPicker, onClose }: PreferencesDialogProps) {
  // The whole set is needed, since the sections read their various values from it.
  const preferences = useAllPreferences();
  const userShortcutMap = preferences.get(shortcutPreferences.userShortcutMap);
  const { isMobile } = useWindowSize();
  const [tab, setTab] = useState<PreferencesTab>('preferences');
  const [searchText, setSearchText] = useState('');
  // Read once, on the first render, and kept while the dialog is mounted. The sections can thus
  // tell the value at opening from the current one, which `preferences` holds.
  const [initialUse3DEditor] = useState(() => preferences.get(scenePreferences.use3DEditor));
  // Spaces alone don't count as a search, so they leave the tab's normal content in place.
  const isSearching = searchText.trim() !== '';
  const isShortcutsTab = tab === 'shortcuts';
  const { productName, communityUrls } = ProductConfig;
  const { translationProject } = communityUrls;

  const sections = getPreferencesSections({
    preferences,
    liveMcpServer: useContext(LiveMcpServerContext),
    isDesktop,
    is3DRenderingSupported: isWebGL2Supported(),
    initialUse3DEditor,
    renderProjectsFolderPicker,
  });
  // This list isn't filtered by the search text: it belongs to the shortcuts tab and its
  // navigation. The search results build a filtered one of their own.
  const areas = buildShortcutsListAreas(userShortcutMap);
  // Both kinds get the same shape, so that the navigation needn't know which tab it serves. The
  // area `SCENE`, for example, gets the clapperboard icon and the id
  // `preferences-shortcuts-area-SCENE`.
  const blocks = isShortcutsTab
    ? areas.map(({ areaName: name, title: label }) => ({
        name,
        label,
        icon: areaIcons[name],
        id: getAreaBlockId(name),
      }))
    : sections.map((section) => ({ ...section, id: getSectionBlockId(section.name) }));
  // Receives the ids of the chosen tab only, as the blocks of the other one aren't in the page.
  const { paneRef, selectedId, scrollTo, onScroll } = useScrolledBlock(blocks.map(({ id }) => id));
  // Search text and scroll target change together. Choosing a navigation entry passes no text and
  // so ends a search, which brings back the full list that contains the block. Typing passes the
  // new text and no target.
  const show = (blockId: string | null, search = '') => {
    setSearchText(search);
    scrollTo(blockId);
  };

  return (
    <Dialog
      open
      id="preferences-dialog"
      title={t('Preferences')}
      maxWidth="md"
      fullHeight
      flexColumnBody
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        <HelpButton
          key="help"
          helpPagePath="/preferences"
          label={isShortcutsTab ? t('Help for keyboard shortcuts') : t('Help for preferences')}
        />,
        !isShortcutsTab && !isMobile && !!translationProject && (
          <FlatButton
            key="translate"
            label={t('Help translate {productName}', { productName })}
            onClick={() => EditorWindow.openExternalURL(translationProject)}
          />
        ),
        isShortcutsTab && !isSearching && <ResetAllShortcutsButton key="reset" />,
      ]}
      fixedContent={
        <div style={{ display: 'grid', gap: 12, marginBottom: 8 }}>
          <Tabs<PreferencesTab>
            value={tab}
            onChange={(chosen) => {
              setTab(chosen);
              // Ends a running search. As results take precedence over the tabs, switching would
              // otherwise leave the same content on screen.
              show(null);
            }}
            options={[
              { value: 'preferences', label: t('Preferences') },
              { value: 'shortcuts', label: t('Keyboard Shortcuts') },
            ]}
          />
          <SearchBar
            id="preferences-search-bar"
            value={searchText}
            placeholder={msg('Search a setting, a command or a shortcut')}
            autoFocus="desktop"
            noDebounce
            onChange={(text) => show(null, text)}
          />
        </div>
      }
    >
      <Body>
        {!isMobile && (
          <nav>
            {blocks.map(({ id, name, label, icon: Icon }) => (
              <VerticalTabButton
                key={id}
                id={`preferences-section-${name}`}
                label={label}
                getIcon={() => <Icon size={18} strokeWidth={1.75} />}
                isActive={!isSearching && id === selectedId}
                onClick={() => show(id)}
              />
            ))}
          </nav>
        )}
        <div className="content" ref={paneRef} onScroll={isSearching ? undefined : onScroll}>
          {isSearching ? (
            <SearchResults sections={sections} searchText={searchText} />
          ) : isShortcutsTab ? (
            <>
              <CommandPaletteNotice />
              <ShortcutsList areas={areas} getSectionElementId={getAreaBlockId} />
            </>
          ) : (
            <Sections sections={sections} />
          )}
        </div>
      </Body>
    </Dialog>
  );
}

/**
 * Serves the full list as well as the search results, which are the same sections with fewer
 * settings. Apart from its id and control, everything in a setting is passed to the row as
 * properties, so a field added there reaches `SettingsRow` too.
 */
const Sections = ({ sections }: { sections: PreferencesSection[] }) =>
  sections.map(({ name, label, header, footer, settings }) => (
    <SettingsBlock key={name} id={getSectionBlockId(name)} title={label} header={header} footer={footer}>
      {settings.map(({ id, control, ...row }) => (
        <SettingsRow key={id} id={`preferences-setting-${id}`} {...row}>
          {control}
        </SettingsRow>
      ))}
    </SettingsBlock>
  ));

function SearchResults({ sections, searchText }: { sections: PreferencesSection[]; searchText: string }) {
  const areas = buildShortcutsListAreas(usePreference(shortcutPreferences.userShortcutMap), searchText);
  // A section whose own label matches keeps all its settings; otherwise only the matching ones
  // stay. Of five settings, a match on the section's label shows five, and a match on a single
  // setting's label shows one. Sections left without settings are dropped, so no bare titles
  // appear.
  const found = sections
    .map((section) =>
      matchesSearch(section.label, searchText)
        ? section
        : { ...section, settings: section.settings.filter(({ label }) => matchesSearch(label, searchText)) },
    )
    .filter(({ settings }) => settings.length > 0);
  // Both lists have to be empty: a text that matches just a command still has a result to show.
  if (found.length === 0 && areas.length === 0)
    return <CenteredEmptyMessage>{t('No setting matches your search.')}</CenteredEmptyMessage>;
  // The shortcut areas get no element ids here, unlike in their tab, because the scroll position
  // isn't tracked during a search.
  return (
    <>
      <Sections sections={found} />
      {areas.length > 0 && (
        <SettingsBlock title={t('Keyboard Shortcuts')}>
          <ShortcutsList areas={areas} />
        </SettingsBlock>
      )}
    </>
  );
}

/**
 * Names the palette's shortcut from the user's map, so the text follows a change made in the list
 * below it. The secondary shortcut comes straight from the command, independent of that map.
 */
function CommandPaletteNotice() {
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  const { OPEN_COMMAND_PALETTE } = paletteCommands;
  return (
    <div style={{ margin: '0 8px 12px' }}>
      <DismissableNoticeMessage kind="info" identifier="command-palette-shortcut">
        {t(
          'The command palette is a search bar listing all the commands of the editor: type the name of a command to run it, without having to remember its shortcut. Open it by pressing {commandPaletteShortcut} or {commandPaletteSecondaryShortcut}.',
          {
            commandPaletteShortcut: getShortcutDisplayName(
              getShortcut(OPEN_COMMAND_PALETTE, userShortcutMap) || OPEN_COMMAND_PALETTE.shortcut,
            ),
            commandPaletteSecondaryShortcut: getShortcutDisplayName(OPEN_COMMAND_PALETTE.secondaryShortcut),
          },
        )}
      </DismissableNoticeMessage>
    </div>
  );
}

/**
 * Offered in the shortcuts tab while no search is running, and disabled as long as the user has no
 * shortcuts of their own.
 */
function ResetAllShortcutsButton() {
  const { set } = usePreferences();
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  const { showConfirmation } = useAlertDialogs();
  const reset = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Reset all shortcuts'),
      message: msg('Are you sure you want to reset all shortcuts to their default values?'),
      confirmButtonLabel: msg('Reset all shortcuts'),
      level: 'warning',
    });
    // Commands without an entry use their default, so an empty map resets them all at once.
    // Without confirmation the map stays as it is.
    if (isConfirmed) set(shortcutPreferences.userShortcutMap, {});
  };
  return (
    <FlatButton
      label={t('Reset all shortcuts')}
      disabled={!hasCustomShortcuts(userShortcutMap)}
      onClick={() => reset()}
    />
  );
}
