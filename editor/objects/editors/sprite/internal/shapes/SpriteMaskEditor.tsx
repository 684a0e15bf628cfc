/*
 * Edits the collision mask of the chosen frame, which is the full image, the automatic mask or a
 * set of custom polygons. Drags, typed coordinates and most buttons end in changeMask, which
 * leaves the automatic mode, applies the edit and lets useFrameChoice copy the result to the
 * frames that share it. Going back to the automatic mask takes another path, through editing,
 * because it must turn that mode on and replace the masks of all frames. The overlay and the rows
 * are given the same highlight and the same vertex objects.
 */
import type { Polygon2d, Sprite } from '@core/library';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import Tooltip from '@mui/material/Tooltip';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { AddIcon, DeleteIcon, RemoveIcon, WarningIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { RowStack } from '@ui/layout/RowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useEffect } from 'react';
import { PositionRow, useHighlight } from '../../../../internal/handles';
import { copyFrameMasks, framesShareMasks } from '../frames';
import type { SpriteEditing } from '../useSpriteEditing';
import { FrameEditorDialog } from './FrameEditorDialog';
import { MaskOverlay } from './MaskOverlay';
import { splitLongestEdge } from './maskGeometry';
import { type SharedAspect, useFrameChoice } from './useFrameChoice';

/**
 * Passed to useFrameChoice, which calls areShared to find the current scope and copy to bring the
 * other frames in line after a change. The texts are keyed by that scope.
 */
const sharedMasks: SharedAspect = {
  areShared: framesShareMasks,
  copy: copyFrameMasks,
  confirmButtonLabel: msg('Use same collision mask'),
  texts: {
    animations: {
      label: msg('Share same collision masks for all animations'),
      title: msg('Use same collision mask for all animations?'),
      message: msg(
        "Having the same collision masks for all animations will erase and reset all the other animations collision masks. This can't be undone. Are you sure you want to share these collision masks amongst all the animations of the object?",
      ),
    },
    frames: {
      label: msg('Share same collision masks for all sprites of this animation'),
      title: msg('Use same collision mask for all frames?'),
      message: msg(
        "Having the same collision masks for all frames will erase and reset all the other frames collision masks. This can't be undone. Are you sure you want to share these collision masks amongst all the frames of the animation?",
      ),
    },
  },
};

/**
 * Counts other than 3 and 4 get the generic title, so 5 gives "Polygon with 5 vertices".
 */
function getPolygonTitle(verticesCount: number): string {
  if (verticesCount === 3) return t('Triangle');
  return verticesCount === 4
    ? t('Quadrilateral')
    : t('Polygon with {verticesCount} vertices', { verticesCount });
}

export function SpriteMaskEditor({ editing, onClose }: { editing: SpriteEditing; onClose(): void }) {
  const { list } = editing;
  const choice = useFrameChoice(editing, sharedMasks);
  const { frame } = choice;
  const [width, height] = choice.imageSize;
  const theme = useContext(UiThemeContext);
  const highlight = useHighlight();
  const { showConfirmation } = useAlertDialogs();
  // The automatic mode belongs to the whole list, while the full image flag belongs to one frame;
  // a mask is custom when neither is on. Testing the frame here also lets the code below use it
  // without a check wherever isCustom is true.
  const isCustom = !!frame && !frame.hasFullImageMask && !list.adaptCollisionMaskAutomatically();

  // Called without a function after a drag, when the vertices have already moved: it then only
  // leaves the automatic mode and propagates the mask.
  const changeMask = (apply?: (frame: Sprite) => void) =>
    choice.changeFrame(() => {
      // adaptMask tests this flag again after its wait, so clearing it keeps a computation still
      // running from overwriting the edit.
      list.setAdaptCollisionMaskAutomatically(false);
      if (frame) apply?.(frame);
    });
  // For a 64 by 32 image, a rectangle of that size is created and moved by (32, 16), half of each
  // dimension.
  const addRectangle = ({ collisionMask }: Sprite) => {
    const rectangle = vn.Polygon2d.createRectangle(width, height);
    rectangle.move(width / 2, height / 2);
    collisionMask.push_back(rectangle);
    // The local rectangle is released once it has been pushed, so it must not be used after this.
    // Later edits reach the polygon through the collision mask of the frame.
    rectangle.delete();
  };
  // Polygons already on the frame are kept as the starting point, for example those of the
  // automatic mask. The rectangle is added only when there are none.
  const customize = (frame: Sprite) => {
    frame.setFullImageCollisionMask(false);
    if (frame.collisionMask.size() === 0) addRectangle(frame);
  };
  // A custom mask without polygons would collide with nothing.
  const isEmpty = isCustom && frame.collisionMask.size() === 0 && width > 0;
  // The isEmpty condition requires a positive width: before the image is measured its size is [0,
  // 0], and the rectangle would have no area.
  const fillMask = useStableCallback(() => changeMask(customize));
  // The frame is a dependency because isEmpty can stay true from one frame to the next, and the
  // newly chosen one must be filled too.
  useEffect(() => {
    if (isEmpty) fillMask();
  }, [isEmpty, frame]);
  // Deleting the last polygon switches the frame to the full image. That makes isCustom false, so
  // the effect above does not add a rectangle straight back. With two polygons, one is left and
  // the flag stays off.
  const removePolygon = (index: number) =>
    changeMask((frame) => {
      vn.removeFromVectorPolygon2d(frame.collisionMask, index);
      frame.setFullImageCollisionMask(frame.collisionMask.size() === 0);
    });
  const resetToAutomatic = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Adapt collision mask?'),
      message: msg('You will lose all custom collision masks. Do you want to continue?'),
      confirmButtonLabel: msg('Adapt automatically'),
      dismissButtonLabel: msg('Cancel'),
    });
    // Nothing has been touched yet, so dismissing the dialog leaves the custom masks as they were.
    if (!isConfirmed) return;
    // changeMask can't be used here, as it would turn the automatic mode off again.
    editing.change(() => list.setAdaptCollisionMaskAutomatically(true));
    // The automatic mask is set on all frames, so the scope becomes the widest one. It is set
    // directly, since share would also copy the mask of the current frame to the others.
    choice.setScope('animations');
    // The explicit call is needed because change starts adaptMask only when the first frame
    // differs, and this edit leaves the frames alone.
    await editing.adaptMask();
  };

  // A polygon that isn't convex is reported in the header and the body but not refused, so it
  // stays in the mask. Typed coordinates are clamped to the image: 80 becomes 64 for x when the
  // width is 64. The remove button is disabled at three vertices, so that a polygon can't shrink
  // below a triangle.
  const renderPolygon = (polygon: Polygon2d, polygonIndex: number) => (
    <FoldingSection key={polygon.ptr} defaultExpanded noMargin>
      <FoldingSectionHeader
        noMargin
        actions={
          <>
            {!polygon.isConvex() && (
              <Tooltip title={t('Polygon is not convex!')}>
                <WarningIcon fontSize="small" style={{ color: theme.message.warning }} />
              </Tooltip>
            )}
            <IconButton
              size="small"
              tooltip={msg('Delete collision mask')}
              onClick={() => removePolygon(polygonIndex)}
            >
              <DeleteIcon />
            </IconButton>
          </>
        }
      >
        <Text noMargin>{getPolygonTitle(polygon.vertices.size())}</Text>
      </FoldingSectionHeader>
      <FoldingSectionBody disableGutters>
        <ColumnStack noMargin>
          {polygon.vertices.items.map((vertex, index) => (
            <PositionRow
              key={vertex.ptr}
              item={vertex}
              highlight={highlight}
              onChange={(axis, value) =>
                changeMask(() =>
                  Object.assign(vertex, { [axis]: clamp(value, 0, axis === 'x' ? width : height) }),
                )
              }
              button={
                <IconButton
                  size="small"
                  tooltip={msg('Remove')}
                  disabled={polygon.vertices.size() <= 3}
                  onClick={() => changeMask(() => vn.removeFromVectorVector2f(polygon.vertices, index))}
                >
                  <RemoveIcon fontSize="small" />
                </IconButton>
              }
            />
          ))}
          {!polygon.isConvex() && (
            <NoticeMessage kind="warning">
              {t("The polygon is not convex. Ensure it is, otherwise the collision mask won't work.")}
            </NoticeMessage>
          )}
          <RowStack justifyContent="center">
            <FlatButton
              leftIcon={<AddIcon />}
              label={t('Add a vertex')}
              onClick={() => changeMask(() => splitLongestEdge(polygon))}
            />
          </RowStack>
        </ColumnStack>
      </FoldingSectionBody>
    </FoldingSection>
  );

  // The overlay gets null polygons for the full image and draws one rectangle. An automatic mask
  // is drawn with its polygons but can't be edited, since isEditable follows isCustom. In both
  // cases the polygon list gives way to a notice and a button that calls customize.
  return (
    <FrameEditorDialog
      editing={editing}
      choice={choice}
      title={t('Edit collision masks')}
      helpPagePath="/objects/sprite/collision-mask"
      hideSharing={!isCustom}
      onClose={onClose}
      renderOverlay={(view) =>
        frame && (
          <MaskOverlay
            view={view}
            polygons={frame.hasFullImageMask ? null : frame.collisionMask.items}
            isEditable={isCustom}
            highlight={highlight}
            onEdited={() => changeMask()}
          />
        )
      }
    >
      {!frame && <Text>{t('Choose an animation and frame to edit the collision masks')}</Text>}
      {isCustom && (
        <>
          {frame.collisionMask.items.map(renderPolygon)}
          <RowStack justifyContent="center">
            <RaisedButtonWithSplitMenu
              icon={<AddIcon />}
              label={t('Add collision mask')}
              onClick={() => changeMask(addRectangle)}
              buildMenuTemplate={() => [
                { label: t('Reset to automatic collision mask'), click: resetToAutomatic },
                {
                  label: t('Use full image as collision mask'),
                  // Setting the flag makes isCustom false, so the next render shows the notice
                  // instead of the polygon list.
                  click: () => changeMask(() => frame.setFullImageCollisionMask(true)),
                },
              ]}
            />
          </RowStack>
        </>
      )}
      {frame && !isCustom && (
        <>
          <NoticeMessage kind="info">
            {frame.hasFullImageMask
              ? t('This sprite uses a rectangle that is as large as the sprite for its collision mask.')
              : t('Automatic collision mask activated. Click on the button to replace it with a custom one.')}
          </NoticeMessage>
          <RowStack justifyContent="center">
            <FlatButton label={t('Use a custom collision mask')} onClick={() => changeMask(customize)} />
          </RowStack>
        </>
      )}
    </FrameEditorDialog>
  );
}
