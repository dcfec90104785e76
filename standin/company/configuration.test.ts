/*
 * Checks that a sale storage format set for an account reaches both the batch permission, through
 * the older map, and the top level of the fixed configuration.
 */
import { buildBatchPermission } from '#/batch/batchPermissions';
import { fixedConfiguration, legacyConfiguration } from './configuration';

test('a company that sells by the carton also changes its prices by the carton', () => {
  const settings = { sale: { storage_format: '2' } };
  const account = { serverUrl: '', sessionId: '', locale: 'en', settings } as const;
  expect(buildBatchPermission(legacyConfiguration(account)).storageFormatIsQty).toBe(false);
  expect(fixedConfiguration(account).config.storage_format).toBe('2');
});
