/*
 * Covers what a press on a product picture leads to, how the viewer's pictures become loader
 * sources, and the arithmetic of zooming. The press test rerenders one component with fewer props
 * at each step, so its call counts and open preview carry over. The address it expects is built
 * from the configuration laid down before each test.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { normalizeImage } from './normalizeImage';
import { ProductImage } from './ProductImage';
import { clamp, doubleTapOffset, panLimit } from './zoomLimits';

/**
 * A query rather than a get, because the last step expects null when nothing can be pressed.
 */
const button = () => screen.queryByRole('button', { name: 'product-image-preview' });
const isPreviewOpen = () => screen.queryByTestId('image-viewer') !== null;

beforeEach(() => {
  setTestConfig({
    login_data: { visit_server_url: 'https://server' },
    constant: { UPLOADS_PATH: './uploads/' },
    login_user: { sys_path: 'sys88/' },
    config: { upload_dir: { 1: 'product' } },
  });
});

test('a press goes to the owner with the address, and previews only without one', () => {
  const onPress = jest.fn();
  const { rerender } = render(<ProductImage imageId="a.jpg" onPress={onPress} previewEnabled={true} />);
  fireEvent.press(button() as never);
  expect(onPress).toHaveBeenCalledWith('https://server/uploads/sys88/product/medium_a.jpg');
  expect(isPreviewOpen()).toBe(false);

  // Without an image the address is empty, so the handler's count stays at the 1 of the earlier
  // press.
  rerender(<ProductImage onPress={onPress} />);
  fireEvent.press(button() as never);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(isPreviewOpen()).toBe(true);

  rerender(<ProductImage />);
  expect(button()).toBeNull();
});

test('pictures of the viewer are kept by address, with their captions apart', () => {
  expect(normalizeImage('a')).toEqual({ source: { uri: 'a', priority: 'high', cache: 'immutable' } });
  expect(normalizeImage(7)).toEqual({ source: 7 });
  expect(normalizeImage({ uri: 'a', priority: 'low', footer: { text: 'Card' } })).toEqual({
    source: { uri: 'a', priority: 'low', cache: 'immutable' },
    footer: { text: 'Card' },
  });
});

test('a zoomed picture covers the screen, and a tapped point stays in place', () => {
  // 360 * (6 - 1) / 2 = 900.
  expect(panLimit(360, 6)).toBe(900);
  expect(clamp(-950, 900)).toBe(-900);
  expect(doubleTapOffset(90, 360)).toBe(90);
  // A tap on the far edge gives 180 - 360 = -180, which is exactly the limit at double scale.
  expect(doubleTapOffset(360, 360)).toBe(-180);
});
