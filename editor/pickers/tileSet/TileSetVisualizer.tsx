import type { ObjectConfiguration, Project } from '@core/library';
import {
  getPaintingTileMapTileSelection,
  type TileMapTileSelection,
} from '@editor/project/tileMap/TileMapTileSelection';
import { getTileSetOfConfiguration } from '@editor/project/tileMap/tileSet';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import type { SyntheticEvent } from 'react';
import { Atlas } from './internal/Atlas';
import { PaintingToolbar } from './internal/PaintingToolbar';
import { type Block, toggleTileCoordinates } from './internal/tileBlocks';
import { usePaintingTools } from './internal/usePaintingTools';

export interface TileSetVisualizerProps {
  project: Project;
  /** The configuration of a painted tile map. */
  objectConfiguration: ObjectConfiguration;
  tileMapTileSelection: TileMapTileSelection | null;
  /** Null is no tool. */
  onSelectTileMapTile(selection: TileMapTileSelection | null): void;
  /** Presses add tiles to a "multiple" selection, and remove them. */
  allowMultipleSelection?: boolean;
  /** Presses choose a block of tiles to paint with. */
  allowRectangleSelection?: boolean;
  /** Shows the tools, and registers their commands. */
  showPaintingToolbar?: boolean;
  interactive?: boolean;
  onAtlasImageLoaded?(event: SyntheticEvent<HTMLImageElement>, atlasImage: string): void;
  /** A finger on the atlas scrolls the panel around it by so many pixels. By default, the nearest one that scrolls. */
  onScrollY?(distance: number): void;
}

/** Shows the atlas of a painted tile map, to pick tiles and painting tools. */
export function TileSetVisualizer(props: TileSetVisualizerProps) {
  const { project, tileMapTileSelection: selection, onSelectTileMapTile, allowMultipleSelection } = props;
  const tileSet = getTileSetOfConfiguration(props.objectConfiguration);
  const { atlasImage } = tileSet;
  const url = useResourceUrl(project, atlasImage) ?? atlasImage;
  const tools = usePaintingTools(selection, onSelectTileMapTile);

  const chosenTiles = selection?.kind === 'multiple' ? selection.coordinates : [];
  const paintedBlock = getPaintingTileMapTileSelection(selection)?.coordinates;
  const toggleTiles = (block: Block) =>
    onSelectTileMapTile({ kind: 'multiple', coordinates: toggleTileCoordinates(chosenTiles, block) });
  const canChoose = props.interactive && (allowMultipleSelection || props.allowRectangleSelection);

  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 4, flexShrink: 0 }}>
      {props.showPaintingToolbar && <PaintingToolbar state={tools} hasAtlas={atlasImage !== ''} />}
      {atlasImage ? (
        <Atlas
          key={url}
          url={url}
          tileSet={tileSet}
          highlights={paintedBlock ? [paintedBlock] : chosenTiles.map((tile) => [tile, tile])}
          onChoose={canChoose ? (allowMultipleSelection ? toggleTiles : tools.chooseBlock) : null}
          onLoad={(event) => props.onAtlasImageLoaded?.(event, atlasImage)}
          onScrollY={props.onScrollY}
        />
      ) : (
        <CenteredEmptyMessage>{t('No atlas image configured.')}</CenteredEmptyMessage>
      )}
    </div>
  );
}
