import type { ExampleShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { TextButton } from '@ui/buttons/TextButton';
import { AddIcon } from '@ui/icons/icons';
import { CardWidget } from '@ui/layout/CardWidget';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import type { ReactNode } from 'react';

interface EmptyAndStartingPointProjectsProps {
  startingPoints: ExampleShortHeader[];
  onSelectExampleShortHeader: (example: ExampleShortHeader) => void;
  onSelectEmptyProject: () => void;
  disabled?: boolean;
  /** Absent, all of them are there. */
  onSeeAll?: () => void;
  title?: string;
}

/** What a new game can start from: nothing, or one of the starting points. */
export function EmptyAndStartingPointProjects({
  startingPoints,
  onSelectExampleShortHeader,
  onSelectEmptyProject,
  disabled,
  onSeeAll,
  title,
}: EmptyAndStartingPointProjectsProps) {
  const { isMobile, isLandscape } = useWindowSize();
  const columns = isMobile && !isLandscape ? 2 : 4;
  // Two rows, with the empty project.
  const shown = onSeeAll ? startingPoints.slice(0, 2 * columns - 1) : startingPoints;
  return (
    <>
      {onSeeAll && (
        <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
          <Text size="block-title">{title}</Text>
          {shown.length < startingPoints.length && (
            <TextButton label={t('See all')} disabled={disabled} onClick={onSeeAll} />
          )}
        </div>
      )}
      <div
        style={{
          display: 'grid',
          gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
          gap: 10,
          padding: 2,
        }}
      >
        <ProjectTile
          id="empty-project-tile"
          label={t('Empty project')}
          disabled={disabled}
          onSelect={onSelectEmptyProject}
        >
          <AddIcon color="secondary" style={{ width: '30%', height: '30%' }} />
        </ProjectTile>
        {shown.map((example) => (
          <ProjectTile
            key={example.id}
            label={example.name}
            disabled={disabled}
            onSelect={() => onSelectExampleShortHeader(example)}
          >
            <ImageWithFallback
              src={example.previewImageUrls[0]}
              alt=""
              style={{ width: '100%', height: '100%', objectFit: 'cover' }}
            />
          </ProjectTile>
        ))}
      </div>
    </>
  );
}

interface ProjectTileProps {
  id?: string;
  label: string;
  disabled?: boolean;
  onSelect: () => void;
  /** The image. */
  children: ReactNode;
}

const ProjectTile = ({ id, label, disabled, onSelect, children }: ProjectTileProps) => (
  <CardWidget id={id} size="banner" disabled={disabled} onClick={onSelect}>
    <span style={{ display: 'flex', alignItems: 'center', justifyContent: 'center', aspectRatio: '16 / 9' }}>
      {children}
    </span>
    <span style={{ padding: '6px 8px 8px', textAlign: 'center' }}>
      <Text noMargin displayInlineAsSpan>
        {label}
      </Text>
    </span>
  </CardWidget>
);
