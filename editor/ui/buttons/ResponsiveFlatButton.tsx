import { useWindowSize } from '../window/useWindowSize';
import { FlatButton, type FlatButtonProps } from './FlatButton';

/** Shows only its icons on a phone held upright. */
export function ResponsiveFlatButton(props: FlatButtonProps) {
  const { isMobile, isLandscape } = useWindowSize();
  if (!isMobile || isLandscape) return <FlatButton {...props} />;
  const { label } = props;
  return <FlatButton aria-label={typeof label === 'string' ? label : undefined} {...props} label="" />;
}
