/*
 * Shows icons as a grid of square buttons, each with its name and license on a band at the bottom.
 * The grid component decides the size of a card, and a click reports the icon's url to the parent,
 * which holds the selection.
 */
import { styled } from '@mui/material/styles';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { BoxSearchResults } from '@ui/search/BoxSearchResults';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import type { ResourcesProps } from './ResourceStore';

/**
 * The wrapper only carries the styles: with "contents" it has no box of its own, and the grid is
 * laid out as if it stood directly in the parent. The bottom padding keeps the icon clear of the
 * band, so a card of 128 pixels centers it in the upper 94.
 */
const Cards = styled('div')({
  display: 'contents',
  '& .resource-card': {
    position: 'relative',
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'center',
    padding: '0 0 34px',
    overflow: 'hidden',
    border: 'none',
    borderRadius: 6,
    font: 'inherit',
    background: 'none',
    cursor: 'default',
    '&[aria-pressed="true"], &:focus-visible': { outline: '2px solid var(--theme-secondary-color)' },
    '& > img': { position: 'relative', width: 40, height: 40, objectFit: 'contain' },
    '& > .band': {
      position: 'absolute',
      inset: 'auto 0 0',
      padding: '3px 6px',
      fontSize: 12,
      lineHeight: 1.3,
      color: 'white',
      backgroundColor: 'rgb(0 0 0 / 75%)',
      '& > div': textEllipsisStyle,
    },
  },
});

export function SvgResourcesGrid({ resources, selectedUrl, onSelect }: ResourcesProps) {
  // On a dark theme the icons are inverted, so that a black one shows as white. The grayscale
  // before it drops the colors, which would otherwise turn into their opposites.
  const isLight = useContext(UiThemeContext).palette.type === 'light';
  return (
    <Cards>
      <BoxSearchResults
        baseSize={128}
        spacing={8}
        searchItems={resources}
        renderSearchItem={({ url, name, license }, size) => (
          <button
            type="button"
            className="resource-card"
            aria-pressed={url === selectedUrl}
            style={{ width: size, height: size }}
            onClick={() => onSelect(url)}
          >
            <CheckeredBackground />
            {/* Icons are dark. */}
            <UsageTaggedImage src={url} style={isLight ? undefined : { filter: 'grayscale(1) invert(1)' }} />
            <span className="band">
              <div>{name}</div>
              <div>{license}</div>
            </span>
          </button>
        )}
      />
    </Cards>
  );
}
