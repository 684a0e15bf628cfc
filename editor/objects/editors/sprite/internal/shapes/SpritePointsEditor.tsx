/*
 * Edits the origin, the center and the other points of the chosen frame, with handles over the
 * image and with rows of fields that work on the same point objects. A drag moves its point in
 * place with a local redraw and calls changeFrame at its end, while the other edits run inside
 * changeFrame, which also copies the points to the frames that share them. The center needs care
 * throughout: while it is the default one, its position is computed from the image size instead of
 * being read from the point.
 */
import type { Point } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { AddIcon, DeleteIcon, EditIcon } from '@ui/icons/icons';
import { RowStack } from '@ui/layout/RowStack';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import {
  type Drag,
  Handle,
  Overlay,
  PositionRow,
  snapToHalfPixel,
  useHighlight,
} from '../../../../internal/handles';
import { copyFramePoints, framesSharePoints } from '../frames';
import type { SpriteEditing } from '../useSpriteEditing';
import { FrameEditorDialog } from './FrameEditorDialog';
import { type SharedAspect, useFrameChoice } from './useFrameChoice';

/**
 * The counterpart of the sharing settings for masks: useFrameChoice compares and copies the points
 * of frames with these functions.
 */
const sharedPoints: SharedAspect = {
  areShared: framesSharePoints,
  copy: copyFramePoints,
  confirmButtonLabel: msg('Use same points'),
  texts: {
    animations: {
      label: msg('Share same points for all animations'),
      title: msg('Use same points for all animations?'),
      message: msg(
        "Having the same points for all animations will erase and reset all the other animations points. This can't be undone. Are you sure you want to share these points amongst all the animations of the object?",
      ),
    },
    frames: {
      label: msg('Share same points for all sprites of this animation'),
      title: msg('Use same points for all frames?'),
      message: msg(
        "Having the same points for all frames will erase and reset all the other frames points. This can't be undone. Are you sure you want to share these points amongst all the frames of the animation?",
      ),
    },
  },
};

export function SpritePointsEditor({ editing, onClose }: { editing: SpriteEditing; onClose(): void }) {
  const choice = useFrameChoice(editing, sharedPoints);
  const { frame, changeFrame, imageSize } = choice;
  const highlight = useHighlight();
  const forceUpdate = useForceUpdate();
  // The point whose last new name was refused, so that the error shows in its row only.
  const [misnamed, setMisnamed] = useState<Point | null>(null);
  // The origin and the center are listed apart from frame.points. The name field is enabled only
  // for members of that list, which is why these two can't be renamed.
  const points = frame ? [frame.origin, frame.center, ...frame.points] : [];
  // For a 64 by 32 image, the default center is shown at (32, 16). Undefined means that the
  // coordinates of the point itself count.
  const getAutomaticPosition = (point: Point) =>
    point === frame?.center && frame.hasDefaultCenter
      ? { x: imageSize[0] / 2, y: imageSize[1] / 2 }
      : undefined;

  const dragPoint = (point: Point): Drag => ({
    move(position) {
      // While the default flag is on, getAutomaticPosition keeps the handle in the middle of the
      // image, so the flag must go off for the center to follow the pointer.
      if (point === frame?.center) frame.setDefaultCenterPoint(false);
      // Unlike mask vertices, points are not clamped, so they can be placed outside the image.
      Object.assign(point, snapToHalfPixel(position));
      forceUpdate();
    },
    end() {
      // The point has already moved, so no function is passed: this call reports the change and
      // copies the points to the frames in scope.
      changeFrame();
      highlight.select(point);
    },
  });
  const add = () => {
    if (!frame) return;
    const point = new vn.Point(generateUniqueName('Point', (name) => frame.hasPoint(name)));
    changeFrame(() => frame.addPoint(point));
    // The highlight is compared by identity when rendering, so it needs the point held by the
    // frame, fetched by name. The local one is deleted on the next line.
    highlight.select(frame.getPoint(point.name));
    point.delete();
  };
  // The row passes the committed text here. An empty, unchanged or taken name leaves the point as
  // it is, and only a taken one shows an error.
  const rename = (point: Point, name: string) => {
    const oldName = point.name;
    // The current name doesn't count as taken, so committing it again clears an earlier error.
    const isTaken = name !== oldName && !!frame?.hasPoint(name);
    setMisnamed(isTaken ? point : null);
    if (!name || name === oldName || isTaken) return;
    changeFrame(() => point.setName(name));
    // The old name was read before setName replaced it, as the events are updated from the old
    // name to the new one.
    editing.renamePointInEvents(oldName, name);
  };
  // The center can't be deleted, so removing it restores the default position, without a
  // confirmation since it can be customized again. Other points are deleted by name once the user
  // agrees.
  const remove = (point: Point) => {
    if (point === frame?.center) changeFrame(() => frame.setDefaultCenterPoint(true));
    else if (
      EditorWindow.showConfirmDialog(t("Are you sure you want to remove this point? This can't be undone."))
    )
      changeFrame(() => frame?.delPoint(point.name));
  };

  const renderButton = (point: Point) => {
    const position = getAutomaticPosition(point);
    // The computed position is written into the point before the flag goes off. Otherwise the
    // center would jump to whatever coordinates the point held.
    const customize = () => {
      Object.assign(point, position);
      frame?.setDefaultCenterPoint(false);
    };
    // Only a default center has an automatic position, so it alone gets the edit button. Once
    // customized, it gets the remove button like the other points.
    return position ? (
      <IconButton size="small" tooltip={msg('Edit')} onClick={() => changeFrame(customize)}>
        <EditIcon fontSize="small" />
      </IconButton>
    ) : (
      <IconButton size="small" tooltip={msg('Remove')} onClick={() => remove(point)}>
        <DeleteIcon fontSize="small" />
      </IconButton>
    );
  };

  return (
    <FrameEditorDialog
      editing={editing}
      choice={choice}
      title={t('Edit points')}
      helpPagePath="/objects/sprite/edit-points"
      onClose={onClose}
      renderOverlay={(view) => {
        // Points often share a position: the highlighted ones must be on top to be dragged.
        const getRank = (point: Point) =>
          Number(point === highlight.selected) + 2 * Number(point === highlight.hovered);
        // A selected point ranks 1, a hovered one 2 and one that is both 3, so the highest is
        // drawn last. The sort works on a copy to keep the order of the rows. Handle indexes refer
        // to this sorted array, and startDrag must look them up in it.
        const stacked = [...points].sort((a, b) => getRank(a) - getRank(b));
        return (
          <Overlay
            view={view}
            startDrag={(_position, handle) => (handle === null ? null : dragPoint(stacked[handle]!))}
          >
            {stacked.map((point, index) => (
              <Handle
                key={point.ptr}
                hasCross
                index={index}
                position={getAutomaticPosition(point) ?? point}
                zoom={view.imageZoomFactor}
                isSelected={point === highlight.selected}
                isHovered={point === highlight.hovered}
              />
            ))}
          </Overlay>
        );
      }}
    >
      {points.map((point) => (
        <PositionRow
          key={point.ptr}
          item={point}
          fixedPosition={getAutomaticPosition(point)}
          highlight={highlight}
          onChange={(axis, value) => changeFrame(() => Object.assign(point, { [axis]: value }))}
          nameField={
            <SemiControlledTextField
              margin="none"
              fullWidth
              commitOnBlur
              translatableHintText={msg('Point name')}
              disabled={!frame?.points.includes(point)}
              value={point.name}
              errorText={point === misnamed ? t('This name is already taken') : undefined}
              onChange={(name) => rename(point, name)}
            />
          }
          button={point !== frame?.origin && renderButton(point)}
        />
      ))}
      <RowStack justifyContent="center">
        {frame ? (
          <RaisedButton primary icon={<AddIcon />} label={t('Add a point')} onClick={add} />
        ) : (
          <Text>{t('Choose an animation and frame to edit the points')}</Text>
        )}
      </RowStack>
    </FrameEditorDialog>
  );
}
