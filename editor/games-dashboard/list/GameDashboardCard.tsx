/*
 * Draws one card of the games list, for a registered game, a project without a game, or a project
 * deleted from the cloud. The presence of deletedCloudProject decides between two sets of
 * controls: a countdown with restore buttons, or a menu with the usual buttons. The card prepares
 * its parts once, then arranges them in a stacked layout for portrait phones or in a row for wider
 * windows. The small components below share the card's props and render nothing when they have
 * nothing to tell.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { GameLinkAndShareButtons } from '@editor/games/GameLinkAndShareButtons';
import { GameThumbnail } from '@editor/games/GameThumbnail';
import { getGameThumbnailUrl, getGameUrl } from '@editor/games/gameInfo';
import { LastModificationInfo, ShortDate } from '@editor/games/LastModificationInfo';
import { findStorageProviderByInternalName, type LastModifiedInfo } from '@editor/games/projectFiles';
import type { Game } from '@editor/services/game';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { i18n, t } from '@foundation/i18n';
import { TextButton } from '@ui/buttons/TextButton';
import { DesktopIcon, FileIcon, HistoryIcon } from '@ui/icons/icons';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { GameStatusLabels, StatusLabel } from '../GameStatusLabels';
import type { GameOperations } from '../useGameOperations';
import { CardButtons } from './CardButtons';
import { CardMenu } from './CardMenu';
import { DeletedProjectButtons } from './DeletedProjectButtons';
import { type GameDashboardItem, getTimeLeft } from './dashboardItems';
import { useIsCloudOutOfReach } from './useIsCloudOutOfReach';

export type OpenGameManager = (options: { game: Game; widgetToScrollTo?: 'projects' }) => void;

export interface GameDashboardCardProps {
  item: GameDashboardItem;
  /** Whether the game is that of the open project. */
  isCurrentProjectOpened: boolean;
  /** It isn't known whether the project's game is registered. */
  isCutOff: boolean;
  /**
   * Looked up by the file identifier of an item's first file; an entry may be missing.
   */
  lastModifiedInfos: Readonly<Record<string, LastModifiedInfo>>;
  operations: GameOperations;
  disabled: boolean;
  onOpenGameManager: OpenGameManager;
}

/**
 * The registered name wins over the file's, and the file's over that of the deleted project. The
 * result can be empty, for instance when a name holds only spaces, so callers supply their own
 * fallback text.
 */
const getItemName = ({ game, projectFiles, deletedCloudProject }: GameDashboardItem): string =>
  (game?.gameName ?? projectFiles?.[0]?.fileMetadata.name ?? deletedCloudProject?.name ?? '').trim();

/** A game, or a project, with what the user can do to it. */
export function GameDashboardCard(props: GameDashboardCardProps) {
  const { item, isCurrentProjectOpened } = props;
  const { game, deletedCloudProject } = item;
  const { isMobile, isMediumScreen, isLandscape } = useWindowSize();
  const name = getItemName(item);
  // A phone held sideways counts as wide and gets the row layout, though with the smaller padding
  // and thumbnail.
  const isNarrow = isMobile && !isLandscape;

  // In the stacked layout no width is passed. Otherwise it is 170 on phones in landscape and on
  // medium screens, and 245 on larger ones.
  const thumbnail = (
    <GameThumbnail
      gameName={name || t('unknown game')}
      thumbnailUrl={game ? getGameThumbnailUrl(game) : null}
      width={isNarrow ? undefined : isMediumScreen || isMobile ? 170 : 245}
    />
  );
  const title = (
    <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 }}>
      <Text
        noMargin
        size="block-title"
        allowBrowserAutoTranslate={false}
        style={{ overflowWrap: 'anywhere' }}
      >
        {name || t('Unknown game')}
      </Text>
      <ProjectsCount {...props} />
    </div>
  );
  // A deleted project has no menu, so its countdown takes that place in both layouts.
  const menu = deletedCloudProject ? <Countdown {...props} /> : <CardMenu {...props} name={name} />;
  const labels = !deletedCloudProject && <GameStatusLabels game={game} />;
  // Without a public web build there is nothing to link to. The value is then falsy, which also
  // drops the wrapper around it in the row layout.
  const link = game?.publicWebBuildId && (
    <GameLinkAndShareButtons
      url={getGameUrl(game)}
      display={isMobile || isMediumScreen ? 'column' : 'line'}
    />
  );
  const buttons = deletedCloudProject ? <DeletedProjectButtons {...props} /> : <CardButtons {...props} />;

  return (
    <Surface
      background="medium"
      style={{
        padding: isMobile ? 8 : 16,
        borderRadius: 8,
        ...(isCurrentProjectOpened && { borderLeft: '4px solid var(--theme-message-valid-color)' }),
      }}
    >
      {isNarrow ? (
        <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
          <div style={{ display: 'flex', alignItems: 'flex-start', gap: 8 }}>
            <div style={{ flex: 1, minWidth: 0 }}>
              {title}
              <DateLine {...props} />
            </div>
            {menu}
          </div>
          <div style={{ display: 'flex', gap: 8 }}>
            {thumbnail}
            {labels}
          </div>
          {link}
          {buttons}
        </div>
      ) : (
        <div style={{ display: 'flex', gap: 16 }}>
          {thumbnail}
          <div style={{ flex: 1, minWidth: 0, display: 'flex', flexDirection: 'column', gap: 8 }}>
            <div style={{ display: 'flex', alignItems: 'flex-start', gap: 16 }}>
              <div style={{ flex: 1, minWidth: 0 }}>
                <DateLine {...props} />
                {title}
              </div>
              {!isMobile && !isMediumScreen && <StorageLine {...props} />}
              {menu}
            </div>
            {labels}
            <div
              style={{
                display: 'flex',
                alignItems: 'flex-end',
                justifyContent: 'flex-end',
                gap: 16,
                marginTop: 'auto',
              }}
            >
              {link && <div style={{ flex: 1, minWidth: 0 }}>{link}</div>}
              {buttons}
            </div>
          </div>
        </div>
      )}
    </Surface>
  );
}

/**
 * The count is worth showing from two files up, and the click needs a game whose dashboard can
 * list them. A project without a game therefore shows no count.
 */
function ProjectsCount({
  item: { game, projectFiles },
  disabled,
  onOpenGameManager,
}: GameDashboardCardProps) {
  const count = projectFiles?.length ?? 0;
  if (!game || count < 2) return null;
  return (
    <TextButton
      icon={<FileIcon fontSize="small" />}
      label={String(count)}
      aria-label={t('{0} projects', { 0: count })}
      title={t('{0} projects', { 0: count })}
      disabled={disabled}
      style={{ minWidth: 0 }}
      onClick={() => onOpenGameManager({ game, widgetToScrollTo: 'projects' })}
    />
  );
}

/**
 * Tells when the item last changed, from the best source there is: the first file, then the
 * deletion date, then the game's own update time.
 */
function DateLine({ item, isCurrentProjectOpened, lastModifiedInfos }: GameDashboardCardProps) {
  const { game, projectFiles, deletedCloudProject } = item;
  const { fileMetadata } = useProjectFileState();
  const [file] = projectFiles ?? [];
  if (file)
    return (
      <LastModificationInfo
        file={file}
        lastModifiedInfo={lastModifiedInfos[file.fileMetadata.fileIdentifier]}
        currentFileMetadata={fileMetadata}
        prefix={!isCurrentProjectOpened && t('Last edited:')}
      />
    );
  // Both branches give milliseconds. Date.parse already returns them, while updatedAt is in
  // seconds: 1700000000 becomes 1700000000000.
  const date = deletedCloudProject?.deletedAt
    ? Date.parse(deletedCloudProject.deletedAt)
    : game && game.updatedAt * 1000;
  // Covers a missing game, a zero time and a deletion date that can't be parsed, as NaN is falsy
  // too.
  if (!date) return null;
  const getPrefix = () => {
    if (deletedCloudProject) return t('Deleted on:');
    // Reached only without a file, so an open project here has a registered game but hasn't been
    // saved to a file.
    return isCurrentProjectOpened ? t('Draft created:') : t('Last edited:');
  };
  return (
    <Text noMargin size="body-small" color="secondary">
      {getPrefix()} <ShortDate dateAsNumber={date} />
    </Text>
  );
}

/**
 * Names the storage of the first file. The card leaves it out on phones and medium screens, where
 * the row has no room for it.
 */
function StorageLine({ item, isCurrentProjectOpened }: GameDashboardCardProps) {
  const { storageProviders } = useProjectFileState();
  const isCloudOutOfReach = useIsCloudOutOfReach();
  if (item.deletedCloudProject) return null;
  const provider = findStorageProviderByInternalName(
    storageProviders,
    item.projectFiles?.[0]?.storageProviderName ?? '',
  );
  // Without a provider, an open project is merely unsaved. For others, an unreachable cloud is
  // named before the project is declared not found, because it may well be there.
  const getPlace = () => {
    if (provider) return i18n._(provider.name);
    if (isCurrentProjectOpened) return t('Project not saved');
    return isCloudOutOfReach ? t('Cloud out of reach') : t('Project not found');
  };
  return (
    <span style={{ display: 'inline-flex', alignItems: 'center', gap: 4, paddingTop: 4 }}>
      {provider ? (
        provider.renderIcon?.({ size: 'small' })
      ) : (
        <DesktopIcon fontSize="small" color="secondary" />
      )}
      <Text noMargin size="body-small" color="secondary">
        {getPlace()}
      </Text>
    </span>
  );
}

/**
 * Shows the time left to restore the project or, in the other case, the days until it is erased.
 */
function Countdown({ item: { deletedCloudProject } }: GameDashboardCardProps) {
  const limits = useAuthenticatedUser((user) => user.limits);
  // The limits may not be loaded, in which case the empty object leaves the time window undefined.
  const left = getTimeLeft(deletedCloudProject!, limits?.capabilities.cloudProjects ?? {});
  if (!left) return null;
  const getText = () => {
    // The two results are told apart by which key they carry. One minute or one day has a text of
    // its own, as the plural text would read wrongly.
    if ('minutesLeftToRestore' in left)
      return left.minutesLeftToRestore === 1
        ? t('1 min left to restore')
        : t('{minutesLeftToRestore} min left to restore', left);
    return left.daysLeftBeforeErasure === 1
      ? t('1 day left before erasure')
      : t('{daysLeftBeforeErasure} days left before erasure', left);
  };
  return <StatusLabel Icon={HistoryIcon}>{getText()}</StatusLabel>;
}
