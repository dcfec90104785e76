/*
 * Draws a white check mark on a green disc at a fixed size of 45. The disc comes first, so the
 * mark lies on top.
 */
import { Circle, Polygon, Svg } from 'react-native-svg';

/** The green check mark over a saved order. */
export function SaveSuccessIcon() {
  return (
    <Svg width={45} height={45} viewBox="0 0 1024 1024">
      <Circle cx={512} cy={512} r={443.808922} fill="#50C019" />
      <Polygon
        fill="#ffffff"
        points="423.238,733.904 201.334,512 264.134,449.201 423.239,608.306 759.868,271.678 822.668,334.477"
      />
    </Svg>
  );
}
