/*
 * Shows a searchable grid of cards for one kind of resource, with a picture, a 3D preview or an
 * icon on each. The selection belongs to the parent: a click computes the next list and hands it
 * to onResourcesSelected, and the cards change when the parent passes that list back. A double
 * click skips that step and hands the final list to onChoose. The search text is the grid's only
 * state of its own, and filtering doesn't touch the selection, so resources that a search hides
 * stay selected.
 */
import type { Project, Resource } from '@core/library';
import { getPixelatedImageRendering } from '@foundation/browser/pixelatedImageRendering';
import { msg, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { ListIcon } from '@ui/lists/ListIcon';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { SearchBar } from '@ui/search/SearchBar';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { useState } from 'react';
import { filterResourcesByName } from '../filterResourcesByName';
import { getAllResources } from '../getAllResources';
import { getResourceIconSrc } from '../getResourceIconSrc';
import { ResourcesLoader } from '../ResourcesLoader';
import { Model3DPreview } from '../resource3DPreview/Model3DPreview';

interface ProjectResourcesChooserProps {
  project: Project;
  resourceKind: string;
  multiSelection: boolean;
  /**
   * Compared by reference with the resources of the grid, so these must be the project's own
   * objects and not copies.
   */
  selectedResources: Resource[];
  onResourcesSelected(resources: Resource[]): void;
  /** Called with those that are selected, too, after a double click on one. */
  onChoose(resources: Resource[]): void;
}

/**
 * The outline follows aria-pressed, so what is seen and what a screen reader announces can't
 * differ. The name is placed against the card itself, since ButtonBase is positioned relatively.
 */
const Card = styled(ButtonBase)({
  overflow: 'hidden',
  borderRadius: 6,
  backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
  '&[aria-pressed="true"]': { outline: '2px solid var(--theme-secondary-color)' },
  '&:focus-visible': { outline: '2px dashed var(--theme-secondary-color)' },
  '& > .name': {
    ...textEllipsisStyle,
    position: 'absolute',
    inset: 'auto 0 0',
    padding: '3px 6px',
    // Cut at the start: names that share a folder differ at their ends.
    direction: 'rtl',
    fontSize: 12,
    color: 'white',
    backgroundColor: 'rgb(0 0 0 / 60%)',
  },
});

/** A grid of the resources of one kind that the project has. */
export function ProjectResourcesChooser(props: ProjectResourcesChooserProps) {
  const { project, selectedResources } = props;
  const [searchText, setSearchText] = useState('');
  const resources = getAllResources(project.getResourcesManager(), props.resourceKind);

  // Removes the resource before appending it, so it never appears twice and moves to the end.
  // Without multiSelection it replaces whatever was selected.
  const selectWith = (resource: Resource) =>
    props.multiSelection
      ? [...selectedResources.filter((selected) => selected !== resource), resource]
      : [resource];
  // Clicking a selected card deselects it, in single selection too, which leaves an empty list.
  const toggle = (resource: Resource) =>
    props.onResourcesSelected(
      selectedResources.includes(resource)
        ? selectedResources.filter((selected) => selected !== resource)
        : selectWith(resource),
    );

  // A double click first fires two clicks, which toggle the card twice. With A selected,
  // double-clicking B gives [A, B], then [A]; selectWith puts B back, so onChoose gets [A, B]. The
  // bdi element keeps the name itself in left-to-right order inside the right-to-left label, where
  // punctuation at its ends would otherwise jump to the other side.
  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 8, flex: 1, minHeight: 0, paddingTop: 8 }}>
      <SearchBar
        value={searchText}
        onChange={setSearchText}
        placeholder={msg('Search resources')}
        autoFocus="desktop"
      />
      <BoxSearchResults
        baseSize={128}
        spacing={8}
        searchItems={filterResourcesByName(resources, searchText)}
        noResultPlaceholder={
          <CenteredEmptyMessage>
            {t('Could not find any resources matching your search.')}
          </CenteredEmptyMessage>
        }
        renderSearchItem={(resource, size) => (
          <Card
            title={resource.getName()}
            aria-pressed={selectedResources.includes(resource)}
            style={{ width: size, height: size, font: 'inherit' }}
            onClick={() => toggle(resource)}
            onDoubleClick={() => props.onChoose(selectWith(resource))}
          >
            <CardPicture project={project} resource={resource} />
            <span className="name">
              <bdi dir="ltr">{resource.getName()}</bdi>
            </span>
          </Card>
        )}
      />
    </div>
  );
}

function CardPicture({ project, resource }: { project: Project; resource: Resource }) {
  const url = ResourcesLoader.getResourceFullUrl(project, resource.getName());
  // Models and images need the URL for their preview; the other kinds leave here with an icon.
  if (resource.getKind() === 'model3D') return <Model3DPreview modelUrl={url} fullWidth />;
  if (resource.getKind() !== 'image') return <ListIcon iconSize={40} src={getResourceIconSrc(resource)} />;
  // The 108 pixel limit leaves a margin inside cards of the 128 pixel base size. Images that
  // aren't smooth are scaled with hard pixel edges, as their setting asks.
  return (
    <>
      <CheckeredBackground />
      <UsageTaggedImage
        src={url}
        draggable={false}
        style={{
          position: 'relative',
          maxWidth: 108,
          maxHeight: 108,
          imageRendering: resource.isSmooth() ? undefined : getPixelatedImageRendering(),
        }}
      />
    </>
  );
}
