/*
 * Describes as plain data what the Share dialog offers: sections for the platforms, each with the
 * ways to export for it. A way is either an exporterKey, for an export made on this computer, or
 * an onlineBuildType, for the build service. getSubSections drops the second kind when that
 * service is not configured; the browser section then keeps two of its three ways, and each other
 * section just its manual build. Read the ways through it instead of from subSections directly.
 */
import type { BuildType } from '@editor/services/build';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Apple, CodeXml, Gamepad2, Globe, Monitor, Smartphone, Wrench, Zap } from 'lucide-react';
import { type ExporterKey, InstantGamesIcon } from '../exporters';

/**
 * What a card needs in order to be drawn, the same for a platform and for a way to export. The
 * labels are descriptors, to be translated when the card is rendered.
 */
export interface ExportChoice {
  /**
   * Has to be unique over sections and ways alike. The key of the exporter can't replace it, as
   * the manual builds for Android and iOS share "cordovaexport".
   */
  id: string;
  Icon: ReturnType<typeof outlineIcon>;
  label: MessageDescriptor;
  description: MessageDescriptor;
  small?: boolean;
  /** The easiest way. */
  highlighted?: boolean;
}

/** A way to export: on this computer, or with the build service. */
export type ExportSubSection = ExportChoice &
  ({ exporterKey: ExporterKey; onlineBuildType?: undefined } | { onlineBuildType: BuildType });

/**
 * A platform has no exporter of its own; choosing it only leads to its ways.
 */
export interface ExportSection extends ExportChoice {
  subSections: ExportSubSection[];
}

const portals = msg('Gaming portals (itch.io, Poki, CrazyGames...)');

/**
 * Spread into the manual way of each packaged platform, which adds its own id and exporterKey.
 */
const manualBuild = {
  Icon: outlineIcon(Wrench),
  label: msg('Manual build'),
  description: msg('Development tools required'),
  small: true,
};

/**
 * Spread into the online ways in the same manner. The desktop one sets a description after the
 * spread, which replaces "Automated" with the list of systems.
 */
const onlineBuild = {
  Icon: outlineIcon(Zap),
  label: msg('One-click packaging'),
  description: msg('Automated'),
  highlighted: true,
};

/** The card is also shown beside the sections. */
export const gamesWebsiteSubSection: ExportSubSection = {
  id: 'publish-vn-games',
  Icon: outlineIcon(Gamepad2),
  label: msg('Games website'),
  description: msg('Generate a shareable link to your game.'),
  highlighted: true,
  onlineBuildType: 'web-build',
};

/** The exports that this run of the editor has. */
export const getSubSections = ({ subSections }: ExportSection): ExportSubSection[] =>
  subSections.filter(({ onlineBuildType }) => !onlineBuildType || hasService('build'));

/** The cards of the Share dialog: the platforms, and the ways to export for each. */
export const exportSections: ExportSection[] = [
  {
    id: 'publish-browser',
    Icon: outlineIcon(Globe),
    label: msg('Browser'),
    description: portals,
    subSections: [
      gamesWebsiteSubSection,
      {
        id: 'publish-external-websites',
        Icon: outlineIcon(CodeXml),
        label: msg('HTML5 (external websites)'),
        description: portals,
        exporterKey: 'webexport',
      },
      {
        id: 'publish-facebook',
        Icon: InstantGamesIcon,
        label: msg('Facebook Games'),
        description: msg('Instant Games'),
        exporterKey: 'facebookinstantgamesexport',
      },
    ],
  },
  {
    id: 'publish-desktop',
    Icon: outlineIcon(Monitor),
    label: msg('Desktop'),
    description: msg('Windows, MacOS, Linux (Steam, MS Store...)'),
    subSections: [
      {
        ...onlineBuild,
        id: 'publish-desktop-cloud',
        description: msg('Windows, MacOS and Linux'),
        onlineBuildType: 'electron-build',
      },
      { ...manualBuild, id: 'publish-desktop-manual', exporterKey: 'electronexport' },
    ],
  },
  {
    id: 'publish-mobile',
    Icon: outlineIcon(Smartphone),
    label: msg('Android'),
    description: msg('Google Play (or other stores)'),
    subSections: [
      { ...onlineBuild, id: 'publish-mobile-cloud', onlineBuildType: 'cordova-build' },
      { ...manualBuild, id: 'publish-mobile-manual', exporterKey: 'cordovaexport' },
    ],
  },
  {
    id: 'publish-mobile-ios',
    Icon: outlineIcon(Apple),
    label: msg('iOS'),
    description: msg('Apple App Store'),
    subSections: [
      { ...onlineBuild, id: 'publish-ios-cloud', onlineBuildType: 'cordova-ios-build' },
      { ...manualBuild, id: 'publish-ios-manual', exporterKey: 'cordovaexport' },
    ],
  },
];
