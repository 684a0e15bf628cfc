/*
 * Lets the user pick resources of one kind from the sources offered for it. An initial source that
 * can select headlessly is run from an effect and nothing is drawn; otherwise a dialog opens with
 * a tab for each standalone source and one import tab that stacks the rest. The sources receive
 * the same base props, and report a choice through onChooseResources with the name of the source.
 * The dialog holds the selection of a standalone source, because the source's component and its
 * primary button are rendered in different places and meet only in that state.
 */
import type { Project, Resource } from '@core/library';
import type { FileMetadata, StorageProvider } from '@editor/storage/StorageProvider';
import { i18n, t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Toggle } from '@ui/fields/Toggle';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Tabs } from '@ui/layout/Tabs';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Fragment, Suspense, useEffect, useRef, useState } from 'react';
import { resourcePreferences } from '../preferences';
import type {
  ChooseResourceOptions,
  ChosenResources,
  ResourceSource,
  ResourceSourceComponentProps,
} from '../ResourceSource';
import { getOfferedResourceSources } from './chooseResources';
import { runHeadlessSource } from './runHeadlessSource';

export interface NewResourceDialogProps {
  project: Project;
  fileMetadata: FileMetadata | null;
  getStorageProvider(): StorageProvider;
  options: ChooseResourceOptions;
  resourceSources: ResourceSource[];
  onClose(): void;
  /**
   * The name in the choice matters: askForResources in chooseResources.ts looks the source up by
   * it among the offered ones, and treats an unknown name or an empty list as nothing chosen.
   */
  onChooseResources(chosen: ChosenResources): void;
}

/** Shows the sources of a kind of resource, or nothing while a source runs that has a dialog of its own. */
export function NewResourceDialog({ resourceSources, onClose, ...props }: NewResourceDialogProps) {
  const resourcesImporationBehavior = usePreference(resourcePreferences.resourcesImporationBehavior);
  const { get, setEntry } = usePreferences();
  // Folders are stored by project file and then by kind. A project without an entry gives
  // undefined, which both the optional access and the spread below accept.
  const getPaths = (project: Project) =>
    get(resourcePreferences.projectLastUsedPaths)[project.getProjectFile()];
  const { options, getStorageProvider } = props;
  const sources = getOfferedResourceSources({ resourceSources, getStorageProvider }, options.resourceKind);
  // Undefined when no name was given or that source isn't offered here. The dialog then opens on
  // the import tab.
  const initialSource = sources.find(({ name }) => name === options.initialSourceName);
  // The rest props leave out onClose and resourceSources, so sources get neither. setLastUsedPath
  // spreads the project's entry first: storing a folder for "image" must not drop the one for
  // "audio".
  const sourceProps: ResourceSourceComponentProps = {
    ...props,
    i18n,
    getLastUsedPath: (project, kind) => getPaths(project)?.[kind],
    setLastUsedPath: (project, kind, folder) =>
      setEntry(resourcePreferences.projectLastUsedPaths, project.getProjectFile(), {
        ...getPaths(project),
        [kind]: folder,
      }),
    resourcesImporationBehavior,
  };

  // The effect has no dependency list, so it runs after every render. This ref survives renders
  // and keeps the source from being started a second time, for instance when a preference changes
  // while it runs.
  const hasStarted = useRef(false);
  useEffect(() => {
    if (hasStarted.current || !initialSource?.selectResourcesHeadless) return;
    hasStarted.current = true;
    void runHeadlessSource(initialSource, sourceProps);
  });

  // This return has to stay below the hooks, which React needs in the same order on each render.
  if (initialSource?.selectResourcesHeadless) return null;
  return <SourcesDialog {...{ sources, initialSource, sourceProps, onClose }} />;
}

interface SourcesDialogProps {
  sources: ResourceSource[];
  initialSource: ResourceSource | undefined;
  sourceProps: ResourceSourceComponentProps;
  onClose(): void;
}

const importTab = 'import';
/**
 * The prefix keeps the tab of a source from matching the import tab, even for a source named
 * "import". Advanced sources and a missing source map to the import tab.
 */
const getTab = (source?: ResourceSource) =>
  source?.displayTab === 'standalone' ? `standalone-${source.name}` : importTab;

function SourcesDialog({ sources, initialSource, sourceProps, onClose }: SourcesDialogProps) {
  const { isMobile } = useWindowSize();
  // Null until the user clicks a tab, so that the initial source decides the tab until then.
  const [chosenTab, setChosenTab] = useState<string | null>(null);
  const [showsAdvanced, setShowsAdvanced] = useState(false);
  // The setters bear the names of the props that sources expect, so they can be passed on as they
  // are.
  const [selectedUrl, onSelectUrl] = useState<string | null>(null);
  const [selectedResources, onResourcesSelected] = useState<Resource[]>([]);

  const getSources = (tab: ResourceSource['displayTab']) =>
    sources.filter(({ displayTab }) => displayTab === tab);
  const standaloneSources = getSources('standalone');
  const advancedSources = getSources('import-advanced');
  const tab = chosenTab ?? getTab(initialSource);
  // Undefined on the import tab. That one value decides the body, the primary action and whether
  // the advanced toggle appears.
  const standaloneSource = standaloneSources.find((source) => getTab(source) === tab);

  // Asks for automatic opening just for the initial source, and not once a tab was clicked:
  // returning to the import tab mounts its sources again, which would otherwise repeat the
  // request.
  const renderImportSource = (source: ResourceSource) => (
    <Fragment key={source.name}>
      <Text size="block-title">{i18n._(source.displayName)}</Text>
      {source.renderComponent({
        ...sourceProps,
        automaticallyOpenIfPossible: source === initialSource && source.displayTab === 'import' && !chosenTab,
      })}
    </Fragment>
  );

  // Suspense surrounds the body alone, so the tabs and Cancel stay usable while the component of a
  // source loads.
  return (
    <Dialog
      open
      fullHeight
      flexColumnBody
      id="new-resource-dialog"
      title={t('New resource')}
      onRequestClose={onClose}
      fixedContent={
        standaloneSources.length > 0 && (
          <Tabs
            value={tab}
            onChange={setChosenTab}
            variant={isMobile ? 'scrollable' : undefined}
            options={[
              ...standaloneSources.map((source) => ({
                value: getTab(source),
                label: i18n._(source.displayName),
              })),
              { value: importTab, label: t('Choose a file') },
            ]}
          />
        )
      }
      actions={[
        <FlatButton key="cancel" primary label={t('Cancel')} onClick={onClose} />,
        standaloneSource?.renderPrimaryAction?.({
          project: sourceProps.project,
          selectedUrl,
          selectedResources,
          onChooseResources: sourceProps.onChooseResources,
        }),
      ]}
      secondaryActions={
        advancedSources.length > 0 && !standaloneSource
          ? [
              <Toggle
                key="advanced"
                label={t('Show advanced import options')}
                labelPosition="right"
                toggled={showsAdvanced}
                onToggle={(_event, isToggled) => setShowsAdvanced(isToggled)}
              />,
            ]
          : undefined
      }
    >
      <Suspense fallback={<LoadingPlaceholder />}>
        {standaloneSource ? (
          standaloneSource.renderComponent({
            ...sourceProps,
            onSelectUrl,
            selectedResources,
            onResourcesSelected,
          })
        ) : (
          <ColumnStack noMargin>
            {[...getSources('import'), ...(showsAdvanced ? advancedSources : [])].map(renderImportSource)}
          </ColumnStack>
        )}
      </Suspense>
    </Dialog>
  );
}
