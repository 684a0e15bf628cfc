/** Shows where the image above it is transparent. Covers its positioned parent. */
export const CheckeredBackground = ({ borderRadius }: { borderRadius?: number }) => (
  <div className="checkered-background" style={{ borderRadius }} />
);
