/*
 * Edits a tile map: the size of its tiles, its atlas image and the tiles that have a hit box. The
 * number of columns and rows is derived, not typed: it needs both the tile size and the pixel size
 * of the atlas, which is known only once the image has loaded. Either one changing therefore cuts
 * the grid again. The results are stored in the configuration, and the component renders again to
 * read them back.
 */
import type { ObjectConfiguration } from '@core/library';
import { TileSetVisualizer } from '@editor/pickers/tileSet/TileSetVisualizer';
import type { TileMapTileSelection } from '@editor/project/tileMap/TileMapTileSelection';
import {
  getTileCoordinatesFromId,
  getTileIdFromCoordinates,
  getTileSetOfConfiguration,
  getTilesWithHitBox,
  setAtlasGrid,
} from '@editor/project/tileMap/tileSet';
import { TextValueField } from '@editor/properties/valueFields';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { PropertyResourceField } from './propertyFields';

/**
 * The size of the image file in pixels, not the size at which it is displayed.
 */
interface AtlasSize {
  width: number;
  height: number;
}

/** Cuts the atlas into tiles. Returns whether the grid changed. */
function updateGrid(configuration: ObjectConfiguration, { width, height }: AtlasSize): boolean {
  // Reads the tile size from the configuration, so a new size must be stored before this call.
  const stored = getTileSetOfConfiguration(configuration);
  // Partial tiles at the edges are dropped: an atlas of 256 by 100 with tiles of 32 gives 8
  // columns and 3 rows. An atlas smaller than a tile gives 0, which the notice in the editor
  // reports.
  const [columnCount, rowCount] = [Math.floor(width / stored.tileSize), Math.floor(height / stored.tileSize)];
  // Lets the caller skip reporting an edit when loading the image confirms the stored grid, as
  // when an unchanged object is opened.
  if (columnCount === stored.columnCount && rowCount === stored.rowCount) return false;
  setAtlasGrid(configuration, { columnCount, rowCount });
  return true;
}

export function SimpleTileMapEditor(props: ObjectEditorProps) {
  const { objectConfiguration: configuration, project } = props;
  const forceUpdate = useForceUpdate();
  /** Null until the atlas image is loaded. */
  const [atlasSize, setAtlasSize] = useState<AtlasSize | null>(null);
  const { tileSize, atlasImage, columnCount, rowCount } = getTileSetOfConfiguration(configuration);

  // The configuration is changed in place, so this component has to be rendered again explicitly,
  // even when the host passes no `onObjectUpdated`.
  const onChanged = () => {
    props.onObjectUpdated?.();
    forceUpdate();
  };
  const setTileSize = (text: string) => {
    const size = Number.parseInt(text, 10);
    // Written this way to reject NaN as well: an emptied field, 0 or a negative number leaves the
    // stored size alone, and the grid is never divided by them.
    if (!(size > 0)) return;
    configuration.updateProperty('tileSize', String(size));
    // Before the image has loaded there is nothing to cut; the load handler does it then.
    if (atlasSize) updateGrid(configuration, atlasSize);
    onChanged();
  };
  const setHitBoxes = (selection: TileMapTileSelection | null) => {
    if (selection?.kind !== 'multiple') return;
    // An id depends on the number of columns, so the same count must be used here and when the ids
    // are turned back into coordinates for display.
    const ids = selection.coordinates.map((tile) => getTileIdFromCoordinates({ ...tile, columnCount }));
    configuration.updateProperty('tilesWithHitBox', ids.join(','));
    onChanged();
  };

  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <TextValueField
        id="tileSize"
        type="number"
        min={1}
        fullWidth
        floatingLabelFixed
        floatingLabelText={t('Tile size')}
        value={String(tileSize)}
        onChange={setTileSize}
      />
      <PropertyResourceField
        objectConfiguration={configuration}
        propertyName="atlasImage"
        project={project}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        onChange={() => {
          // The old size belongs to the previous image. Without the reset, a change of tile size
          // before the new image loads would cut the grid from the wrong dimensions.
          setAtlasSize(null);
          onChanged();
          props.onSizeUpdated();
        }}
      />
      {atlasSize && (columnCount <= 0 || rowCount <= 0) && (
        <NoticeMessage kind="error">{t('The atlas image is smaller than the tile size.')}</NoticeMessage>
      )}
      {atlasImage && (
        <>
          <Text size="sub-title" style={{ marginBottom: 0 }}>
            {t('Configure tile’s hit boxes')}
          </Text>
          <Text>{t('Click on the tilemap grid to activate or deactivate hit boxes.')}</Text>
          <TileSetVisualizer
            key={atlasImage}
            project={project}
            objectConfiguration={configuration}
            tileMapTileSelection={{
              kind: 'multiple',
              coordinates: getTilesWithHitBox(configuration).map((id) =>
                getTileCoordinatesFromId({ id, columnCount }),
              ),
            }}
            onSelectTileMapTile={setHitBoxes}
            onAtlasImageLoaded={({ currentTarget: image }) => {
              const size = { width: image.naturalWidth, height: image.naturalHeight };
              setAtlasSize(size);
              // `size` is passed directly because the state set just above is only visible in the
              // next render.
              if (updateGrid(configuration, size)) onChanged();
            }}
            allowMultipleSelection
            interactive
          />
        </>
      )}
    </ColumnStack>
  );
}
