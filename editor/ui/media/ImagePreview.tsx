/*
 * Shows one image in a pane and keeps its zoom and position in a single view state, which the
 * toolbar, the slider and the gestures all change. Loading the image reports its size; together
 * with the measured pane this gives the fitted view, which is applied during render. Until a
 * fitted view can be computed, image and overlay stay hidden. The overlay receives the same view,
 * so what it draws can follow the image.
 */
import { getPixelatedImageRendering } from '@foundation/browser/pixelatedImageRendering';
import { msg, t } from '@foundation/i18n';
import { zoomInFactor, zoomOutFactor } from '@foundation/zoom';
import { Maximize, ZoomIn, ZoomOut } from 'lucide-react';
import { type CSSProperties, type ReactNode, type SyntheticEvent, useContext, useState } from 'react';
import { IconButton } from '../buttons/IconButton';
import { BlockingOverlay } from '../dialogs/BlockingOverlay';
import { Slider } from '../fields/Slider';
import { outlineIcon } from '../icons/outlineIcon';
import { MiniToolbar } from '../layout/MiniToolbar';
import { type ElementSize, useElementSize } from '../layout/useElementSize';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';
import { CheckeredBackground } from './CheckeredBackground';
import {
  centerView,
  getFitFactor,
  getZoomLimits,
  type ImageView,
  panView,
  zoomViewBy,
  zoomViewTo,
} from './internal/imageView';
import { useImageGestures } from './internal/useImageGestures';
import { UsageTaggedImage } from './UsageTaggedImage';

/**
 * Created once at module level: a component type made during render would be new each time, and
 * React would remount the icon.
 */
const ZoomInIcon = outlineIcon(ZoomIn);
const ZoomOutIcon = outlineIcon(ZoomOut);
const FitIcon = outlineIcon(Maximize);

/**
 * Offsets are in pane pixels and sizes in unzoomed image pixels. A point of the image lies at
 * offset + point * imageZoomFactor: with a left offset of 40 and a factor of 2, image column 10 is
 * drawn at 40 + 20 = 60.
 */
export interface ImagePreviewOverlayProps {
  imageWidth: number;
  imageHeight: number;
  imageOffsetTop: number;
  imageOffsetLeft: number;
  imageZoomFactor: number;
  /**
   * Set while the view is being dragged, so the overlay can show the same cursor as the pane.
   */
  forcedCursor: 'grab' | null;
  /**
   * Here it also means that a drag of the view is going on, during which the overlay should leave
   * the pointer alone. It isn't the preview's own prop of this name.
   */
  deactivateControls: boolean;
}

interface ImagePreviewProps {
  resourceName: string;
  imageResourceSource: string;
  /**
   * When false, enlarged pixels keep hard edges.
   */
  isImageResourceSmooth: boolean;
  /**
   * Without it the pane grows to fill the height that the toolbar leaves.
   */
  fixedHeight?: number;
  fixedWidth?: number;
  /** Draws over the image. Elements with `data-draggable` keep the touches that begin on them. */
  renderOverlay?: (props: ImagePreviewOverlayProps) => ReactNode;
  /**
   * Called on each load, before onImageLoaded, with the size that the view calculations use.
   */
  onImageSize?: (size: [width: number, height: number]) => void;
  onImageLoaded?: () => void;
  onImageError?: () => void;
  hideCheckeredBackground?: boolean;
  /** No toolbar, and no gestures. */
  deactivateControls?: boolean;
  /** Leaves a wider margin around the image. */
  displaySpacedView?: boolean;
  /** Only the first image is fitted: the next ones are frames of the same animation. */
  keepView?: boolean;
}

/**
 * Pane and overlay both fill their parent, so they share one origin and the view's offsets hold in
 * both.
 */
const cover: CSSProperties = { position: 'absolute', inset: 0 };

/** An image that can be zoomed and panned. */
export function ImagePreview(props: ImagePreviewProps) {
  const { imageResourceSource: source, renderOverlay, deactivateControls } = props;
  const { imagePreview } = useContext(UiThemeContext);
  const [measuredRef, paneSize] = useElementSize();
  // State instead of a ref: setting it renders again, and the gesture hook then receives the
  // element.
  const [pane, setPane] = useState<HTMLElement | null>(null);
  // The size is kept with the source it was measured from. While a new source loads, this still
  // describes the previous image.
  const [image, setImage] = useState<(ElementSize & { source: string }) | null>(null);
  const [failedSource, setFailedSource] = useState<string | null>(null);
  // The source of the image that was last fitted automatically, or null before the first fit.
  const [fittedSource, setFittedSource] = useState<string | null>(null);
  // The starting value is never seen, as the image is hidden until it has been fitted.
  const [view, setView] = useState<ImageView>({ factor: 1, x: 0, y: 0 });

  const fitFactor = getFitFactor(image, paneSize, !!props.displaySpacedView);
  // Null until the image has loaded and the pane has a width and a height. It follows the pane's
  // size on later renders, but is then applied by the fit button alone, so resizing the pane
  // doesn't undo the user's zoom.
  const fittedView =
    image && paneSize?.width && paneSize.height ? centerView(image, paneSize, fitFactor) : null;
  // Once for each image: after that, the zoom is the user's.
  if (image && fittedView && (props.keepView ? fittedSource === null : fittedSource !== image.source)) {
    // Setting state during render makes React render again before it paints, so a new image
    // doesn't flash in the old view. This assignment makes the condition false on the next pass;
    // without it the component would render endlessly. It compares with image.source, not the
    // current prop, because a new image can't be fitted before its size is known.
    setFittedSource(image.source);
    setView(fittedView);
  }

  // Zooming by button or slider is anchored here, while a gesture can pass a point of its own.
  const center = { x: (paneSize?.width ?? 0) / 2, y: (paneSize?.height ?? 0) / 2 };
  const zoom = (multiplier: number, point = center) =>
    setView((current) => zoomViewBy(current, multiplier, point, fitFactor));
  // Passing null as the element leaves the gestures without a target when the controls are
  // deactivated.
  const isGrabbing = useImageGestures(deactivateControls ? null : pane, {
    zoom,
    pan: (deltaX, deltaY) => setView((current) => panView(current, deltaX, deltaY)),
  });

  const onLoad = ({ currentTarget }: SyntheticEvent<HTMLImageElement>) => {
    // An SVG without dimensions of its own may report a natural width of 0; the laid-out width is
    // used then.
    const width = currentTarget.naturalWidth || currentTarget.clientWidth;
    const height = currentTarget.naturalHeight || currentTarget.clientHeight;
    setImage({ width, height, source });
    props.onImageSize?.([width, height]);
    props.onImageLoaded?.();
  };

  // Tied to the source, so a different source is tried without any reset.
  const hasFailed = failedSource === source;
  // The slider works on base-2 logarithms of these limits, which makes equal distances equal
  // ratios: -1 is a factor of 0.5, 0 is 1, and 1 is 2. With steps of 1/16, sixteen steps double
  // the zoom.
  const limits = getZoomLimits(fitFactor);
  // Hiding by visibility keeps the image in the layout, so onLoad can still read its client size.
  const visibility = fittedView ? 'visible' : 'hidden';
  return (
    <div
      style={{ display: 'flex', flexDirection: 'column', flex: 1, height: '100%', minHeight: 0, minWidth: 0 }}
    >
      {!deactivateControls && (
        <MiniToolbar noPadding>
          <IconButton
            size="small"
            tooltip={msg('Zoom out (you can also use Ctrl + Mouse wheel)')}
            onClick={() => zoom(zoomOutFactor)}
          >
            <ZoomOutIcon fontSize="small" />
          </IconButton>
          <div style={{ display: 'flex', flex: 1, maxWidth: 150, padding: '0 10px' }}>
            <Slider
              aria-label={t('Zoom')}
              min={Math.log2(limits.min)}
              max={Math.log2(limits.max)}
              step={1 / 16}
              value={Math.log2(view.factor)}
              onChange={(value) => setView((current) => zoomViewTo(current, 2 ** value, center))}
            />
          </div>
          <IconButton
            size="small"
            tooltip={msg('Zoom in (you can also use Ctrl + Mouse wheel)')}
            onClick={() => zoom(zoomInFactor)}
          >
            <ZoomInIcon fontSize="small" />
          </IconButton>
          <IconButton
            size="small"
            tooltip={msg('Fit content to window')}
            onClick={() => fittedView && setView(fittedView)}
          >
            <FitIcon fontSize="small" />
          </IconButton>
        </MiniToolbar>
      )}
      <div
        ref={measuredRef}
        style={{
          position: 'relative',
          overflow: 'hidden',
          flex: props.fixedHeight === undefined ? 1 : 'none',
          height: props.fixedHeight,
          width: props.fixedWidth,
        }}
      >
        {!props.hideCheckeredBackground && <CheckeredBackground />}
        <div
          ref={setPane}
          dir="ltr"
          tabIndex={deactivateControls ? undefined : 0}
          style={{
            ...cover,
            outline: 'none',
            touchAction: deactivateControls ? undefined : 'none',
            cursor: isGrabbing ? 'grab' : undefined,
          }}
        >
          {hasFailed ? (
            <BlockingOverlay>
              <Text>{t('Unable to load the image')}</Text>
            </BlockingOverlay>
          ) : (
            <UsageTaggedImage
              alt={props.resourceName}
              src={source}
              draggable={false}
              onLoad={onLoad}
              onError={() => {
                // The message replaces the image and the overlay until the source changes.
                setFailedSource(source);
                props.onImageError?.();
              }}
              style={{
                display: 'block',
                visibility,
                maxWidth: 'none',
                transform: `translate(${view.x}px, ${view.y}px)`,
                width: image ? image.width * view.factor : undefined,
                height: image ? image.height * view.factor : undefined,
                outline: renderOverlay && `1px solid ${imagePreview.frameBorderColor}`,
                imageRendering: props.isImageResourceSmooth ? undefined : getPixelatedImageRendering(),
              }}
            />
          )}
          {image && !hasFailed && renderOverlay && (
            <div style={{ ...cover, visibility }}>
              {renderOverlay({
                imageWidth: image.width,
                imageHeight: image.height,
                imageOffsetTop: view.y,
                imageOffsetLeft: view.x,
                imageZoomFactor: view.factor,
                forcedCursor: isGrabbing ? 'grab' : null,
                deactivateControls: isGrabbing,
              })}
            </div>
          )}
        </div>
      </div>
    </div>
  );
}
