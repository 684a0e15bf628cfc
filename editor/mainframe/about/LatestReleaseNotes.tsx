/*
 * Loads the last four releases from the release service and renders each as a block of Markdown. A
 * placeholder stands in while the request runs; if it fails, a warning and a button to the online
 * notes appear instead. That button is exported too, so that dialogs can place it among their own
 * controls, and it renders nothing when the build has no address for the list.
 */
import { type Release, releaseApi } from '@editor/services/release';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { getAppVersion } from '@foundation/version';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';

const centered = { display: 'flex', justifyContent: 'center', margin: 8 };

interface ReleaseListButtonProps {
  label: string;
  /**
   * Whichever component is given receives just a label and a click handler.
   */
  Button?: typeof FlatButton | typeof RaisedButton;
}

export function ReleaseListButton({ label, Button = FlatButton }: ReleaseListButtonProps) {
  const { releases } = ProductConfig.communityUrls;
  return releases ? <Button label={label} onClick={() => EditorWindow.openExternalURL(releases)} /> : null;
}

export function LatestReleaseNotes() {
  // The empty dependency list ties the request to the mount, not to later renders. The signal is
  // handed on so that the request can be aborted.
  const { value: releases, error } = useLoaded(
    (signal) => releaseApi('GET /release', { query: { last: 4 }, signal }),
    [],
  );
  // An empty list is truthy and so counts as loaded: the result is then the list view with no
  // release in it, not the error view.
  if (releases) return <ReleaseNotesList releases={releases} />;
  return error ? <UnavailableReleaseNotes /> : <LoadingPlaceholder />;
}

const UnavailableReleaseNotes = () => (
  <>
    <NoticeMessage kind="warning">
      {t(
        'Please double check online the changes to make sure that you are aware of anything new in this version that would require you to adapt your project.',
      )}
    </NoticeMessage>
    <CenteredEmptyMessage>
      {t(
        'Unable to load the information about the latest Varnoth releases. Verify your internet connection or retry later.',
      )}
    </CenteredEmptyMessage>
    <div style={centered}>
      <ReleaseListButton label={t('See the releases notes online')} Button={RaisedButton} />
    </div>
  </>
);

function ReleaseNotesList({ releases }: { releases: Release[] }) {
  // Undefined when the running version is not among the loaded releases; no warning is shown then,
  // even if another release mentions a breaking change. The name has to match exactly, while the
  // search in the description ignores case, so "A BREAKING change." triggers the warning.
  const current = releases.find(({ name }) => name === getAppVersion());
  return (
    <>
      {current?.description?.toLowerCase().includes('breaking change') && (
        <NoticeMessage kind="warning">
          {t(
            'This version of Varnoth has a breaking change. Please make sure to read the changes below to understand if any change or adaptation must be made to your project.',
          )}
        </NoticeMessage>
      )}
      {releases.map(({ name, description }) => (
        <MarkdownText
          key={name}
          isStandaloneText
          source={`# Version ${name}\n---\n${description || t('Changes and new features description will be available soon.')}`}
        />
      ))}
      <div style={centered}>
        <ReleaseListButton label={t('See all the release notes')} />
      </div>
    </>
  );
}
