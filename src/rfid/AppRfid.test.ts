import { normalizeAppRfidSettings } from './AppRfid';

test.each([
  [undefined, false, null, null],
  [{ enabled: true, deviceType: 'xinda', power: 0 }, true, 'xinda', 0],
  [{ enabled: 1, deviceType: 'yuanwanggu', power: '30' }, true, 'yuanwanggu', 30],
  [{ enabled: '1', deviceType: 'XINDA', power: '' }, true, null, 0],
  [{ enabled: 'true', power: 31 }, false, null, null],
  [{ enabled: '0', power: 12.5 }, false, null, null],
  [{ power: -1 }, false, null, null],
])('the host’s settings %j', (answer, enabled, deviceType, power) => {
  expect(normalizeAppRfidSettings(answer)).toEqual({ enabled, deviceType, power });
});
