/*
 * Renders the about dialog, whose body is one of three pages: the product with its versions and
 * update state, the latest release notes, or the credits of the libraries. The current page is
 * local state and decides the body, the dialog's body key and whether the button to the list of
 * releases is offered. The tabs that change it depend on the release service; without that service
 * the dialog stays on its first page. The update status comes from the caller and is passed on as
 * it is.
 */
import type { UpdateStatus } from '@app/channels';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { getAppVersion, getAppVersionWithHash, getCoreLibraryVersion } from '@foundation/version';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Tabs } from '@ui/layout/Tabs';
import { List } from '@ui/lists/List';
import { ListItem } from '@ui/lists/ListItem';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { LatestReleaseNotes, ReleaseListButton } from './LatestReleaseNotes';
import { UpdatesStatus } from './UpdatesStatus';

/**
 * Each value is at once a tab value, the dialog's body key and the condition of a page's content,
 * so a new page also needs a tab option and a branch in the body.
 */
type AboutPage = 'about' | 'changelog' | 'contributors';

/**
 * The name doubles as the React key in the credits, so it has to be unique. Names and descriptions
 * are shown as they stand, without going through t().
 */
const contributors = [
  { name: 'React', description: 'User interface', link: 'https://react.dev' },
  { name: 'Material UI', description: 'Widgets', link: 'https://mui.com' },
  { name: 'PixiJS', description: '2D rendering', link: 'https://pixijs.com' },
  { name: 'three.js', description: '3D rendering', link: 'https://threejs.org' },
  { name: 'Box2D', description: '2D physics', link: 'https://box2d.org' },
  { name: 'Jolt Physics', description: '3D physics', link: 'https://github.com/jrouwe/JoltPhysics' },
  { name: 'Monaco Editor', description: 'Code editor', link: 'https://microsoft.github.io/monaco-editor' },
  { name: 'Lucide', description: 'Icons', link: 'https://lucide.dev' },
];

interface AboutDialogProps {
  /** Null in a browser, and until the desktop's updater has reported. */
  updateStatus: UpdateStatus | null;
  /**
   * Called by the Close button and by the dialog's own close request. The dialog is rendered with
   * open permanently set, so the caller has to unmount it.
   */
  onClose(): void;
}

export function AboutDialog({ updateStatus, onClose }: AboutDialogProps) {
  // An empty websiteUrl leaves false among the actions instead of the Website button, just as
  // another page than the changelog does among the secondary actions.
  const { productName, productDescription, websiteUrl } = ProductConfig;
  // The state lives as long as the component is mounted, so a dialog that is closed by unmounting
  // opens on this page again.
  const [page, setPage] = useState<AboutPage>('about');
  // Used for the dialog's title and for the label of its first tab.
  const title = t('About {productName}', { productName });
  return (
    <Dialog
      open
      title={title}
      maxWidth="sm"
      bodyKey={page}
      onRequestClose={onClose}
      actions={[
        !!websiteUrl && (
          <FlatButton
            key="website"
            label={t('Website')}
            onClick={() => EditorWindow.openExternalURL(websiteUrl)}
          />
        ),
        <FlatButton key="close" label={t('Close')} onClick={onClose} />,
      ]}
      secondaryActions={[
        page === 'changelog' && <ReleaseListButton key="releases" label={t('See all release notes')} />,
      ]}
      fixedContent={
        <>
          <img
            src="icon.svg"
            alt={productName}
            width={64}
            height={64}
            style={{ display: 'block', margin: '8px auto', borderRadius: 16 }}
          />
          {hasService('release') && (
            <Tabs<AboutPage>
              value={page}
              onChange={setPage}
              options={[
                { value: 'about', label: title },
                { value: 'changelog', label: t("What's new?") },
                { value: 'contributors', label: t('Open-source credits') },
              ]}
            />
          )}
        </>
      }
    >
      {page === 'about' && (
        <>
          <Text>
            {productName}: {productDescription}.{' '}
            {t(
              'Make 2D games in the browser and 2D or 3D games in the desktop app, with an on-chain economy and no code.',
            )}
          </Text>
          <Text allowSelection color="secondary">
            {t('Version: {version} (editor full version: {fullVersion}, core version: {coreVersion})', {
              version: getAppVersion(),
              fullVersion: getAppVersionWithHash(),
              coreVersion: getCoreLibraryVersion(),
            })}
          </Text>
          <Text size="sub-title">{t('Updates')}</Text>
          <UpdatesStatus updateStatus={updateStatus} />
        </>
      )}
      {page === 'changelog' && <LatestReleaseNotes />}
      {page === 'contributors' && <Credits />}
    </Dialog>
  );
}

/**
 * A const declared below AboutDialog can be used there because it is first read when the dialog
 * renders, after the whole module has been evaluated.
 */
const Credits = () => (
  <>
    <Text>{t('Varnoth is built on open-source libraries. Many thanks to everyone who makes them.')}</Text>
    <Text>{t('Contributors, in no particular order:')}</Text>
    <List>
      {contributors.map(({ name, description, link }) => (
        <ListItem
          key={name}
          primaryText={name}
          secondaryText={description}
          displayLinkButton
          onOpenLink={() => EditorWindow.openExternalURL(link)}
        />
      ))}
    </List>
  </>
);
