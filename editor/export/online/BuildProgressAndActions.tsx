/*
 * Shows how one online build stands and what can be done with it. The exported component picks a
 * view by status: a time estimate while pending, an error notice with detected causes and logs
 * after a failure, and download buttons once complete. Artifact links come from
 * getBuildArtifactUrl, and a button is left out when that gives no URL. Nothing is stored here, so
 * a caller shows progress by passing in a newer copy of the build.
 */
import { type Build, getBuildArtifactUrl } from '@editor/services/build';
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { i18n, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextButton } from '@ui/buttons/TextButton';
import { DownloadIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Row } from '@ui/layout/Row';
import { LinearProgress } from '@ui/status/LinearProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { ExternalLink } from 'lucide-react';
import type { ReactNode } from 'react';
import { buildArtifactButtons, buildErrorMessages, getBuildTypeInfo, getTimeLeft } from './buildTypeMetadata';

/**
 * Made once for the module so that React meets the same component type at each render; made inside
 * a component, the icon would be mounted anew every time.
 */
const OpenIcon = outlineIcon(ExternalLink);

/**
 * The failure view passes primary because the logs are the main thing left to open there. After a
 * complete build the button stays flat, so that the downloads stand out.
 */
function LogsButton({ build, primary }: { build: Build; primary?: boolean }) {
  const url = getBuildArtifactUrl(build, 'logsKey');
  if (!url) return null;
  const props = { label: t('Download log files'), onClick: () => EditorWindow.openExternalURL(url) };
  return primary ? <RaisedButton primary {...props} /> : <FlatButton {...props} />;
}

/**
 * Object.hasOwn keeps a code such as toString from matching an inherited property and reaching
 * i18n as a message. An unknown code still gets its row, with a general text and the code in
 * brackets.
 */
function DetectedErrors({ errors }: { errors: NonNullable<Build['detectedErrors']> }) {
  return (
    <FoldingSection defaultExpanded>
      <FoldingSectionHeader>
        <Text noMargin>{t('Details')}</Text>
      </FoldingSectionHeader>
      <FoldingSectionBody>
        <ColumnStack noMargin>
          {errors.map(({ code, helpUrl }) => (
            <Row key={code} noMargin alignItems="center">
              <Text noMargin style={{ flex: 1 }}>
                {Object.hasOwn(buildErrorMessages, code)
                  ? i18n._(buildErrorMessages[code]!)
                  : `${t('Upgrade Varnoth to learn more about this error.')} (${code})`}
              </Text>
              {helpUrl && (
                <TextButton label={t('Learn more')} onClick={() => EditorWindow.openExternalURL(helpUrl)} />
              )}
            </Row>
          ))}
        </ColumnStack>
      </FoldingSectionBody>
    </FoldingSection>
  );
}

/**
 * The timeout comes from getTimeLeft, as the status itself is still pending here. For state 'in
 * progress' with progress 40 and minutes 3, the bar stands at 40 and the text says ~3 minutes.
 * Otherwise the bar has no value and the text promises no number.
 */
function PendingBuild({ build }: { build: Build }) {
  const left = getTimeLeft(build);
  if (left.state === 'timed out')
    return (
      <NoticeMessage kind="error">
        {t('Something wrong happened :(')} {t('It looks like the build has timed out, please try again.')}
      </NoticeMessage>
    );
  return (
    <div role="status">
      <Row noMargin>
        {left.state === 'in progress' ? (
          <LinearProgress variant="determinate" value={left.progress} />
        ) : (
          <LinearProgress />
        )}
      </Row>
      <Text noMargin color="secondary">
        {left.state === 'in progress' ? t('~{0} minutes.', { 0: left.minutes }) : t('Should finish soon.')}
      </Text>
    </div>
  );
}

interface BuildProgressAndActionsProps {
  build: Build;
  /** Beside the buttons of a web build. */
  publication?: ReactNode;
  /** Offers to copy the link of a web build. */
  onCopyToClipboard?(): void;
}

/** What became of a build: the time that it still needs, its downloads, or why it failed. */
export function BuildProgressAndActions({
  build,
  publication,
  onCopyToClipboard,
}: BuildProgressAndActionsProps) {
  if (build.status === 'pending') return <PendingBuild build={build} />;
  if (build.status === 'error')
    return (
      <ColumnStack noMargin>
        <NoticeMessage kind="error">
          {t(
            'Something wrong happened :( Check the logs to see if there is an explanation about what went wrong, or try again later.',
          )}
        </NoticeMessage>
        {build.detectedErrors && build.detectedErrors.length > 0 && (
          <DetectedErrors errors={build.detectedErrors} />
        )}
        <Row noMargin>
          <LogsButton primary build={build} />
        </Row>
      </ColumnStack>
    );
  if (build.status !== 'complete') return <Text noMargin>{t('Unknown status')}</Text>;

  const { completeDescription } = getBuildTypeInfo(build);
  // Both the publication and the copy button depend on this artifact, so a build without it shows
  // neither, even if the caller passes them. onCopyToClipboard runs only after the copy has
  // succeeded; a failure is just logged.
  const playUrl = getBuildArtifactUrl(build, 's3Key');
  return (
    <ColumnStack noMargin>
      {playUrl && publication}
      <ResponsiveRowStack noMargin alignItems="center">
        {playUrl && onCopyToClipboard && (
          <FlatButton
            label={t('Copy build link')}
            onClick={() =>
              copyTextToSystemClipboard(playUrl).then(onCopyToClipboard, (error) =>
                console.error('Unable to copy the link:', error),
              )
            }
          />
        )}
        {buildArtifactButtons.map(({ key, displayName }) => {
          // An artifact that this build lacks renders nothing, so one list of buttons serves all
          // build types. The s3Key entry gets the icon for opening, the others the one for
          // downloading.
          const url = getBuildArtifactUrl(build, key);
          return (
            url && (
              <RaisedButton
                key={key}
                primary
                icon={key === 's3Key' ? <OpenIcon /> : <DownloadIcon />}
                label={i18n._(displayName)}
                onClick={() => EditorWindow.openExternalURL(url)}
              />
            )
          );
        })}
        <div style={{ flex: 1 }} />
        <LogsButton build={build} />
      </ResponsiveRowStack>
      {completeDescription && <Text noMargin>{i18n._(completeDescription)}</Text>}
    </ColumnStack>
  );
}
