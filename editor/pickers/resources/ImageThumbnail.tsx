import type { Project } from '@core/library';
import { isImageResourceSmooth } from '@editor/resources/resourceKinds';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { getPixelatedImageRendering } from '@foundation/browser/pixelatedImageRendering';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { Checkbox } from '@ui/fields/Checkbox';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type CSSProperties, useContext, useState } from 'react';

export interface ImageThumbnailProps {
  project: Project;
  resourceName: string;
  size?: number;
  style?: CSSProperties;
  selectable?: boolean;
  selected?: boolean;
  onSelect?(isChecked: boolean): void;
  onContextMenu?(x: number, y: number): void;
  longTouchDelay?: number;
}

export function ImageThumbnail(props: ImageThumbnailProps) {
  const { project, resourceName, size = 100, selected = false, onContextMenu } = props;
  const theme = useContext(UiThemeContext);
  const url = useResourceUrl(project, resourceName);
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  const { contextMenuProps } = useLongTouch(({ clientX, clientY }) => onContextMenu?.(clientX, clientY), {
    delay: props.longTouchDelay,
  });

  const hasFailed = resourceName !== '' && (url === null || url === failedUrl);
  const usualBorderColor = hasFailed ? theme.message.error : theme.imagePreview.borderColor;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a context menu is a shortcut, not a control
    <div
      title={resourceName}
      {...contextMenuProps}
      onContextMenu={(event) => {
        if (!onContextMenu) return;
        event.preventDefault();
        event.stopPropagation();
        onContextMenu(event.clientX, event.clientY);
      }}
      style={{
        position: 'relative',
        boxSizing: 'border-box',
        flexShrink: 0,
        width: size,
        height: size,
        borderRadius: 4,
        border: `1px solid ${selected ? theme.palette.secondary : usualBorderColor}`,
        ...props.style,
      }}
    >
      <CheckeredBackground borderRadius={4} />
      {url && !hasFailed && (
        <UsageTaggedImage
          src={url}
          alt={resourceName}
          draggable={false}
          onError={() => setFailedUrl(url)}
          style={{
            position: 'absolute',
            width: '100%',
            height: '100%',
            objectFit: 'scale-down',
            imageRendering: isImageResourceSmooth(project, resourceName)
              ? undefined
              : getPixelatedImageRendering(),
          }}
        />
      )}
      {props.selectable && (
        <div style={{ position: 'absolute', right: 0, bottom: 0 }}>
          <Checkbox
            aria-label={resourceName}
            checked={selected}
            onCheck={(_event, isChecked) => props.onSelect?.(isChecked)}
          />
        </div>
      )}
    </div>
  );
}
