import type { Project } from '@core/library';
import { AskAiIcon } from '@editor/ai/AskAiIcon';
import { HomePage } from '@editor/home/HomePage';
import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import type { EditorKind } from '@editor/workbench/EditorKind';
import { whenIdle } from '@foundation/async/whenIdle';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { ProductConfig } from '@foundation/ProductConfig';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import {
  Blocks,
  Box,
  Bug,
  Clapperboard,
  FlaskConical,
  Images,
  LayoutTemplate,
  ListPlus,
  ListTree,
  Search,
} from 'lucide-react';
import type { ComponentType } from 'react';
import type { EditorTab } from './EditorTabsState';

/** All that the main frame knows of a kind of tab. */
export interface EditorKindDefinition<Kind extends EditorKind = EditorKind> {
  /**
   * What the tab shows. Most are lazily loaded: `loadLater(async () => (await import('...')).SceneEditorContainer)`.
   */
  component: ComponentType<EditorContainerProps<Kind>>;
  Icon: ComponentType<IconProps>;
  /** What is on the tab: without a function, the name of the item. The home page only has its icon. */
  getLabel?: (projectItemName: string) => string | undefined;
  /** What the item is, for the tooltip of its tab. */
  kindLabel?: MessageDescriptor;
  /**
   * For kinds that edit an item of the project, each of which can have a tab: whether the project has it. Of the
   * other kinds there is one tab at most.
   */
  hasItem?: (project: Project, projectItemName: string) => boolean;
  /** The icon that the extension brings takes the place of the usual one. */
  hasExtensionIcon?: true;
  /** The tab is of use without a project, too. */
  staysWithoutProject?: true;
}

const ProductLogo = ({ style }: IconProps) => (
  <img
    src="icon.svg"
    alt={ProductConfig.productName}
    title={t('Home')}
    width={18}
    height={18}
    style={style}
  />
);

const loadEventsSheet = () => import('@editor/events-sheet/editorContainers');
async function loadSceneEditor() {
  const editors = await import('@editor/scene/tabs/editorContainers');
  // To start drawing takes a good part of the time in which a game opens.
  whenIdle(editors.prepareCanvas);
  return editors;
}

/** Every kind of tab. Register a new editor here, and nowhere else in the main frame. */
export const editorKindRegistry: { [Kind in EditorKind]: EditorKindDefinition<Kind> } = {
  'start page': {
    component: HomePage,
    Icon: ProductLogo,
    getLabel: () => undefined,
    kindLabel: msg('Homepage'),
    staysWithoutProject: true,
  },
  layout: {
    component: loadLater(async () => (await loadSceneEditor()).SceneEditorContainer, { isNeededSoon: true }),
    Icon: outlineIcon(Clapperboard),
    kindLabel: msg('Scene'),
    hasItem: (project, name) => project.hasLayoutNamed(name),
  },
  'layout events': {
    component: loadLater(async () => (await loadEventsSheet()).SceneEventsEditorContainer, {
      isNeededSoon: true,
    }),
    Icon: outlineIcon(ListTree),
    getLabel: (name) => t('{name} (Events)', { name }),
    kindLabel: msg('Scene events'),
    hasItem: (project, name) => project.hasLayoutNamed(name),
  },
  'external layout': {
    component: loadLater(async () => (await loadSceneEditor()).ExternalLayoutEditorContainer),
    Icon: outlineIcon(LayoutTemplate),
    kindLabel: msg('External layout'),
    hasItem: (project, name) => project.hasExternalLayoutNamed(name),
  },
  'external events': {
    component: loadLater(async () => (await loadEventsSheet()).ExternalEventsEditorContainer),
    Icon: outlineIcon(ListPlus),
    kindLabel: msg('External events'),
    hasItem: (project, name) => project.hasExternalEventsNamed(name),
  },
  'events functions extension': {
    component: loadLater(
      async () =>
        (await import('@editor/extension-editor/ExtensionEditorContainer')).ExtensionEditorContainer,
    ),
    Icon: outlineIcon(Blocks),
    kindLabel: msg('Extension'),
    hasExtensionIcon: true,
    hasItem: (project, name) => project.hasEventsFunctionsExtensionNamed(name),
  },
  'custom object': {
    component: loadLater(async () => (await loadSceneEditor()).CustomObjectEditorContainer),
    Icon: outlineIcon(Box),
    getLabel: (name) => {
      const { objectName, variantName } = parseObjectTypeWithVariant(name);
      return variantName || t('{objectName} (Object)', { objectName });
    },
    kindLabel: msg('Object'),
    hasExtensionIcon: true,
    hasItem: hasCustomObject,
  },
  'gameplay-test': {
    component: loadLater(
      async () => (await import('@editor/debugger/GameplayTestEditorContainer')).GameplayTestEditorContainer,
    ),
    Icon: outlineIcon(FlaskConical),
    getLabel: (name) => t('{testName} (Test)', { testName: name.split('::').at(-1) || name }),
    hasItem: () => false,
  },
  resources: {
    component: loadLater(
      async () =>
        (await import('@editor/resources-editor/ResourcesEditorContainer')).ResourcesEditorContainer,
    ),
    Icon: outlineIcon(Images),
    getLabel: () => t('Resources'),
    kindLabel: msg('Resources'),
  },
  'global-search': {
    component: loadLater(
      async () =>
        (await import('@editor/events-sheet/globalSearch/GlobalSearchEditorContainer'))
          .GlobalSearchEditorContainer,
    ),
    Icon: outlineIcon(Search),
    getLabel: () => t('Global search'),
    kindLabel: msg('Global search'),
  },
  debugger: {
    component: loadLater(
      async () => (await import('@editor/debugger/DebuggerEditorContainer')).DebuggerEditorContainer,
    ),
    Icon: outlineIcon(Bug),
    getLabel: () => t('Debugger'),
    kindLabel: msg('Debugger'),
  },
  'ask-ai': {
    component: loadLater(async () => (await import('@editor/ai/AskAiEditorContainer')).AskAiEditorContainer),
    Icon: AskAiIcon,
    getLabel: () => t('Ask AI'),
    kindLabel: msg('Ask AI'),
    staysWithoutProject: true,
  },
};

export function getEditorTabLabel({ kind, projectItemName }: EditorTab): string | undefined {
  const { getLabel } = editorKindRegistry[kind];
  return getLabel ? getLabel(projectItemName) : projectItemName;
}

function hasCustomObject(project: Project, name: string): boolean {
  const { extensionName, objectName, variantName } = parseObjectTypeWithVariant(name);
  const object = project.findEventsBasedObject(`${extensionName}::${objectName}`);
  return !!object && (!variantName || object.getVariants().hasVariantNamed(variantName));
}
