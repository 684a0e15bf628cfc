/*
 * Draws one project file as a row, and the header above such rows. On wide windows header and row
 * share one grid of three columns; on phones the header is gone and the last edit moves under the
 * name. The menu opens at a given point through a ref, and a right click, a long touch and the
 * button all go through the same `openMenu`. Opening the project and the menu's content are left
 * to the parent.
 */
import { LastModificationInfo } from '@editor/games/LastModificationInfo';
import { findStorageProviderByInternalName, type LastModifiedInfo } from '@editor/games/projectFiles';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { i18n, msg, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { MoreIcon } from '@ui/icons/icons';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import type { MenuBuilder } from '@ui/menus/MenuItemTemplate';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useRef } from 'react';

/**
 * Used by the header and the rows, which would no longer line up if one had its own. The minimum
 * of 0 lets a column get narrower than its content. At 516 pixels, less two gaps of 8, the columns
 * get 300, 100 and 100.
 */
const columns = 'minmax(0, 3fr) minmax(0, 1fr) minmax(0, 1fr)';

const Row = styled('div')({
  display: 'flex',
  alignItems: 'center',
  borderRadius: 4,
  '&:hover': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
});
/**
 * Takes all the width beside the menu button; `minWidth: 0` lets it shrink below the width of a
 * long name.
 */
const MainButton = styled(ButtonBase)({
  flex: 1,
  minWidth: 0,
  gap: 8,
  padding: '4px 8px',
  justifyContent: 'flex-start',
  textAlign: 'start',
  borderRadius: 4,
});
const Cell = styled('span')({ display: 'flex', alignItems: 'center', gap: 8, minWidth: 0 });

/** What the columns of the rows below it are. Phones have none. */
export function ProjectFilesHeader() {
  const { isMobile } = useWindowSize();
  if (isMobile) return null;
  return (
    <div style={{ display: 'grid', gridTemplateColumns: columns, gap: 8, padding: '0 38px 0 8px' }}>
      {[t('File name'), t('Location'), t('Last edited')].map((title) => (
        <Text key={title} noMargin size="body-small" color="secondary">
          {title}
        </Text>
      ))}
    </div>
  );
}

/** A character without width, at which a text may wrap. */
const wrapOpportunity = '\u200b';
/**
 * Matches the empty spot before each slash or backslash, except at the very start, so no character
 * is replaced. "/home/games/frog.json" may then wrap before "/games" and before "/frog.json". The
 * result is for display only, as it no longer equals the path.
 */
const letPathWrap = (path: string): string => path.replace(/(?!^)(?=[/\\])/g, wrapOpportunity);

interface ProjectFileRowProps {
  file: FileMetadataAndStorageProviderName;
  /**
   * Missing when nothing is known about the last change of this file.
   */
  lastModifiedInfo?: LastModifiedInfo;
  disabled?: boolean;
  isLoading?: boolean;
  onOpenProject(file: FileMetadataAndStorageProviderName): void;
  buildMenuTemplate: MenuBuilder;
}

/** A project's file in a list. */
export function ProjectFileRow(props: ProjectFileRowProps) {
  const { file, disabled, isLoading } = props;
  const { name, fileIdentifier } = file.fileMetadata;
  // This `fileMetadata` belongs to the editor's current project, not to the row's file.
  const { storageProviders, fileMetadata } = useProjectFileState();
  const { isMobile } = useWindowSize();
  const menu = useRef<ContextMenuHandle>(null);
  // Needs only a point, so mouse events and long touches can both be passed in. The check for
  // `disabled` is needed here because the row itself still receives right clicks while its buttons
  // are disabled.
  const openMenu = ({ clientX, clientY }: { clientX: number; clientY: number }) => {
    if (!disabled) menu.current?.open(clientX, clientY);
  };
  const { contextMenuProps } = useLongTouch(openMenu);
  // May find nothing, in which case the row goes without an icon and a location but still works.
  const provider = findStorageProviderByInternalName(storageProviders, file.storageProviderName);

  const icon = provider?.renderIcon?.({ size: 'small' });
  const shownName = (
    <Text noMargin allowBrowserAutoTranslate={false} style={{ overflowWrap: 'anywhere' }}>
      {name || letPathWrap(fileIdentifier)}
    </Text>
  );
  // Made once and placed in one of two spots: under the name on phones, in the third column
  // otherwise.
  const lastModification = (
    <LastModificationInfo
      file={file}
      lastModifiedInfo={props.lastModifiedInfo}
      currentFileMetadata={fileMetadata}
    />
  );
  return (
    <Row
      {...contextMenuProps}
      onContextMenu={(event) => {
        // Keeps the browser's own menu away, also on a disabled row where no other menu opens.
        event.preventDefault();
        openMenu(event);
      }}
    >
      <MainButton
        disabled={disabled}
        style={isMobile ? undefined : { display: 'grid', gridTemplateColumns: columns }}
        onClick={() => props.onOpenProject(file)}
      >
        <Cell>
          {icon}
          <span>
            {shownName}
            {isMobile && lastModification}
          </span>
          {isLoading && <CircularProgress size={isMobile ? 24 : 16} />}
        </Cell>
        {!isMobile && (
          <>
            <Text noMargin color="secondary">
              {provider && i18n._(provider.name)}
            </Text>
            {lastModification}
          </>
        )}
      </MainButton>
      <IconButton size="small" color="default" tooltip={msg('menu')} disabled={disabled} onClick={openMenu}>
        <MoreIcon fontSize="small" />
      </IconButton>
      <ContextMenu ref={menu} buildMenuTemplate={props.buildMenuTemplate} />
    </Row>
  );
}
