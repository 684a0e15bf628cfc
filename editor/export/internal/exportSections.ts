import { type MessageDescriptor, msg } from '@foundation/i18n';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Apple, CodeXml, Globe, Monitor, Smartphone, Wrench } from 'lucide-react';
import { type ExporterKey, InstantGamesIcon } from '../exporters';

export interface ExportChoice {
  id: string;
  Icon: ReturnType<typeof outlineIcon>;
  label: MessageDescriptor;
  description: MessageDescriptor;
  small?: boolean;
}

export interface ExportSubSection extends ExportChoice {
  exporterKey: ExporterKey;
}

export interface ExportSection extends ExportChoice {
  subSections: ExportSubSection[];
}

const portals = msg('Gaming portals (itch.io, Poki, CrazyGames...)');

const manualBuild = {
  Icon: outlineIcon(Wrench),
  label: msg('Manual build'),
  description: msg('Development tools required'),
  small: true,
};

/** The cards of the Share dialog: the platforms, and the ways to export for each. */
export const exportSections: ExportSection[] = [
  {
    id: 'publish-browser',
    Icon: outlineIcon(Globe),
    label: msg('Browser'),
    description: portals,
    subSections: [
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
    subSections: [{ ...manualBuild, id: 'publish-desktop-manual', exporterKey: 'electronexport' }],
  },
  {
    id: 'publish-mobile',
    Icon: outlineIcon(Smartphone),
    label: msg('Android'),
    description: msg('Google Play (or other stores)'),
    subSections: [{ ...manualBuild, id: 'publish-mobile-manual', exporterKey: 'cordovaexport' }],
  },
  {
    id: 'publish-mobile-ios',
    Icon: outlineIcon(Apple),
    label: msg('iOS'),
    description: msg('Apple App Store'),
    subSections: [{ ...manualBuild, id: 'publish-ios-manual', exporterKey: 'cordovaexport' }],
  },
];
