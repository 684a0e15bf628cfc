import { FlatButton, type FlatButtonProps } from './FlatButton';
import { useWindowSize } from './useWindowSize';

/** Shows only its icons on a phone held upright. */
export function ResponsiveFlatButton(props: FlatButtonProps) {
  const { isMobile, isLandscape } = useWindowSize();
  return <FlatButton {...props} label={isMobile && !isLandscape ? '' : props.label} />;
}
