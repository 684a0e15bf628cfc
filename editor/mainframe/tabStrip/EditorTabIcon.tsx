import type { Project } from '@core/library';
import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import type { EditorTab } from '../EditorTabsState';
import { editorKindRegistry } from '../editorKindRegistry';

/** From black, 0, to white, 1. */
const brightnesses = {
  dark: { selected: 0.978, other: 0.776 },
  light: { selected: 0.022, other: 0.224 },
};

interface EditorTabIconProps {
  tab: EditorTab;
  project: Project | null;
  isSelected: boolean;
}

/** The icon of what is edited: extensions can have one of their own. */
export function EditorTabIcon({ tab: { kind, projectItemName }, project, isSelected }: EditorTabIconProps) {
  const { type } = useContext(UiThemeContext).palette;
  const { Icon, hasExtensionIcon } = editorKindRegistry[kind];
  const iconUrl = hasExtensionIcon && project && getExtensionIconUrl(project, projectItemName);
  if (!iconUrl) return <Icon fontSize="inherit" />;
  const brightness = brightnesses[type][isSelected ? 'selected' : 'other'];
  return (
    <UsageTaggedImage
      src={iconUrl}
      alt=""
      width={20}
      height={20}
      style={{ filter: `brightness(0) invert(${brightness})` }}
    />
  );
}

function getExtensionIconUrl(project: Project, projectItemName: string): string {
  const { extensionName } = parseObjectTypeWithVariant(projectItemName);
  return project.hasEventsFunctionsExtensionNamed(extensionName)
    ? project.getEventsFunctionsExtension(extensionName).getIconUrl()
    : '';
}
