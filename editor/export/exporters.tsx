/** The exports that need no online service: their texts and screens. Each variant pairs them with its pipelines. */
import { getHelpLink } from '@foundation/helpLinks';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ValidIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Row } from '@ui/layout/Row';
import { RowStack } from '@ui/layout/RowStack';
import { LinearProgress } from '@ui/status/LinearProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { BookOpen, Dices, Gamepad2, Globe, Joystick, MessageCircle, Store } from 'lucide-react';
import type { ReactNode } from 'react';
import type { ExportFlowProps, ExportPipeline, ExportStep } from './ExportPipeline';

/**
 * The cards of the Share dialog refer to an export by this key. Two cards can share one: Android
 * and iOS both use "cordovaexport".
 */
export type ExporterKey = 'webexport' | 'cordovaexport' | 'electronexport' | 'facebookinstantgamesexport';

/**
 * Texts are message descriptors instead of strings, because these constants are made once when the
 * module loads. They are translated at each render with i18n._, in the language of that moment.
 */
export interface ExporterDescription {
  key: ExporterKey;
  name: MessageDescriptor;
  /**
   * Path of the help page, passed to getHelpLink. It is also the target of the guide button when
   * the guide has no path of its own.
   */
  helpPage: string;
  explanation: MessageDescriptor;
  /**
   * Shown in a row under the explanation. Without them the row is left out.
   */
  icons?: ReturnType<typeof outlineIcon>[];
  launchLabel: MessageDescriptor;
  busyLabel: MessageDescriptor;
  /** Whether the launch button stays after an export. */
  isRepeatable?: boolean;
  doneText: MessageDescriptor;
  /**
   * A caveat shown as an information notice at the very end of the footer, below the buttons.
   */
  doneNotice?: MessageDescriptor;
  /**
   * A path here replaces helpPage for the button, for example to open one section of that page.
   */
  guide: { label: MessageDescriptor; path?: string };
}

/**
 * The description joined with the pipeline that does the work, which this module leaves to its
 * users.
 */
export interface ExporterEntry extends ExporterDescription {
  exportPipeline: ExportPipeline;
}

/**
 * Has no isRepeatable, so the launch button disappears once the export is done and the footer
 * remains. The guide has its own path, which leads to a section of the same page as helpPage.
 */
export const html5Exporter: ExporterDescription = {
  key: 'webexport',
  name: msg('HTML5'),
  helpPage: '/publishing/html5_game_in_a_local_folder',
  explanation: msg(
    'This will export your game to a folder. You can then upload it on a website/game hosting service and share it on marketplaces and gaming portals like CrazyGames, Poki, Game Jolt, itch.io, Newgrounds...',
  ),
  icons: [Globe, Gamepad2, Joystick, Store, Dices].map((icon) => outlineIcon(icon)),
  launchLabel: msg('Export as a HTML5 game'),
  busyLabel: msg('Exporting...'),
  doneText: msg('You can now upload the game to a web hosting service to play it.'),
  doneNotice: msg(
    "Your game won't work if you open the index.html file on your computer. You must upload it to a web hosting platform (itch.io, Poki, CrazyGames, etc...) or a web server to run it.",
  ),
  guide: {
    label: msg('Learn more about publishing to platforms'),
    path: '/publishing/html5_game_in_a_local_folder/#3rd-party-hosting-sites',
  },
};

/**
 * Shared by the exports that leave further packaging to the user. Spread it first in a
 * description: later keys win, which is how the Instant Games export replaces the guide. Its guide
 * has no path, so the button opens the helpPage of each exporter.
 */
const packaging = {
  launchLabel: msg('Package game files'),
  busyLabel: msg('Packaging...'),
  guide: { label: msg('Learn more about manual builds') },
};

/**
 * One description serves both mobile platforms, so its texts have to hold for Android as well as
 * for iOS.
 */
export const cordovaExporter: ExporterDescription = {
  ...packaging,
  key: 'cordovaexport',
  name: msg('iOS & Android (manual)'),
  helpPage: '/publishing/android_and_ios_with_cordova',
  explanation: msg(
    'This will export your game as a Cordova project. Cordova is a technology that enables HTML5 games to be packaged for iOS and Android.',
  ),
  doneText: msg(
    'You can now compile the game by yourself using Cordova command-line tool to iOS (XCode is required) or Android (Android SDK is required).',
  ),
};

/**
 * The key names the packaging technology while the texts speak of the three desktop systems. Code
 * that looks up this export has to use "electronexport".
 */
export const desktopPackageExporter: ExporterDescription = {
  ...packaging,
  key: 'electronexport',
  name: msg('Windows/macOS/Linux (manual)'),
  helpPage: '/publishing/windows-macos-linux-with-electron',
  explanation: msg(
    'This will export your game so that you can package it for Windows, macOS or Linux. You will need to install third-party tools (Node.js, Electron Builder) to package your game.',
  ),
  doneText: msg(
    'The game was properly exported. You can now use Electron Builder (you need Node.js installed and to use the command-line on your computer to run it) to create an executable.',
  ),
};

/**
 * Exported so that the card of this export in the Share dialog shows the same icon as its
 * explanation.
 */
export const InstantGamesIcon = outlineIcon(MessageCircle);

/**
 * The one export here that is repeatable: its launch button stays under the explanation after an
 * archive was made, so another can be made without reopening the screen. Its own guide label comes
 * after the spread and so replaces the shared one.
 */
export const facebookInstantGamesExporter: ExporterDescription = {
  ...packaging,
  key: 'facebookinstantgamesexport',
  name: msg('Facebook Instant Games'),
  helpPage: '/publishing/publishing-to-facebook-instant-games',
  explanation: msg(
    'Prepare your game for Facebook Instant Games so that it can be play on Facebook Messenger. Varnoth will create a compressed file that you can upload on your Facebook Developer account.',
  ),
  icons: [InstantGamesIcon],
  isRepeatable: true,
  doneText: msg(
    'You can now create a game on Facebook Instant Games, if not already done, and upload the generated archive.',
  ),
  guide: { label: msg('Learn more about Instant Games publication') },
};

export function ExportExplanation({ exporter: { explanation, icons } }: { exporter: ExporterDescription }) {
  // The size of the icons depends on it: the five of the HTML5 export take 5 × 48 = 240 pixels
  // without the gaps, and 5 × 30 = 150 on mobile.
  const { isMobile } = useWindowSize();
  return (
    <>
      <Text align="center">{i18n._(explanation)}</Text>
      {icons && (
        <RowStack justifyContent="center" useLargeSpacer>
          {icons.map((Icon, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list is constant.
            <Icon key={index} color="secondary" style={{ fontSize: isMobile ? 30 : 48 }} />
          ))}
        </RowStack>
      )}
    </>
  );
}

/**
 * A step that has no label here shows no progress at all. Add an entry when a new step can take
 * long enough for the user to wonder.
 */
const stepLabels: Partial<Record<ExportStep, MessageDescriptor>> = {
  export: msg('Writing the game...'),
  'resources-download': msg('Downloading the files of the game...'),
  compress: msg('Compressing...'),
};

/** The launch button, and the progress of the running step. */
export function ExportFlow({
  exporter,
  exportPipelineName,
  disabled,
  launchExport,
  isExporting,
  exportStep,
  stepCurrentProgress,
  stepMaxProgress,
}: ExportFlowProps & { exporter: ExporterDescription; exportPipelineName: string }) {
  // Compares with "done" only, so after a failure the button is still there for another try.
  if (exportStep === 'done' && !exporter.isRepeatable) return null;
  // False when nothing is exporting, and undefined for a step without a label; both hide the
  // progress. With a label, 3 of 12 gives a bar at 100 × 3 / 12 = 25. While the maximum is 0 the
  // bar is indeterminate, and dividing by 1 instead avoids NaN.
  const stepLabel = isExporting && stepLabels[exportStep];
  return (
    <>
      <Row justifyContent="center">
        <RaisedButton
          primary
          id={`launch-export-${exportPipelineName}-button`}
          label={i18n._(isExporting ? exporter.busyLabel : exporter.launchLabel)}
          disabled={disabled || isExporting}
          onClick={launchExport}
        />
      </Row>
      {stepLabel && (
        <div role="status">
          <Row noMargin>
            <LinearProgress
              variant={stepMaxProgress > 0 ? 'determinate' : 'indeterminate'}
              value={(100 * stepCurrentProgress) / (stepMaxProgress || 1)}
            />
          </Row>
          <Text align="center" size="body2" color="secondary">
            {i18n._(stepLabel)}
          </Text>
        </div>
      )}
    </>
  );
}

/**
 * Created once, outside the component: made during a render, it would be a new component type each
 * time, and React would mount it afresh.
 */
const GuideIcon = outlineIcon(BookOpen);

export function ExportDoneFooter({
  exporter: { doneText, doneNotice, guide, helpPage },
  path,
  renderGameButton,
}: {
  exporter: ExporterDescription;
  /** Where the game is on this computer. */
  path?: string;
  /**
   * Supplies what stands before the guide button in the same row, so each variant can offer its
   * own way to get at the game.
   */
  renderGameButton(): ReactNode;
}) {
  // The guide's own path comes before the help page. Without a resulting link, the button is left
  // out and the rest of the footer stays.
  const guideUrl = getHelpLink(guide.path ?? helpPage);
  return (
    <ColumnStack noMargin alignItems="center">
      <RowStack noMargin alignItems="center">
        <ValidIcon fontSize="small" />
        <Text size="sub-title">{t('Done!')}</Text>
      </RowStack>
      {path && (
        <Text noMargin align="center" color="secondary" allowSelection style={{ overflowWrap: 'anywhere' }}>
          {t('The game is in {path}', { path })}
        </Text>
      )}
      <Text align="center">{i18n._(doneText)}</Text>
      <ResponsiveRowStack justifyContent="center">
        {renderGameButton()}
        {guideUrl && (
          <FlatButton
            primary
            leftIcon={<GuideIcon />}
            label={i18n._(guide.label)}
            onClick={() => EditorWindow.openExternalURL(guideUrl)}
          />
        )}
      </ResponsiveRowStack>
      {doneNotice && <NoticeMessage kind="info">{i18n._(doneNotice)}</NoticeMessage>}
    </ColumnStack>
  );
}
