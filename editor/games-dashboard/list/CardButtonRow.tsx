/*
 * Keeps a card's buttons right-aligned, wrapping when space runs out.
 */
import { styled } from '@mui/material/styles';

export const CardButtonRow = styled('div')({
  display: 'flex',
  flexShrink: 0,
  flexWrap: 'wrap',
  justifyContent: 'flex-end',
  gap: 8,
});
