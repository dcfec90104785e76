import { type AppFixedConfigSnapshot, setAppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { valueAtPath } from '#/config/configPaths';

/** For tests: the fixed configuration that plain code reads; none without a tree. */
export function setTestConfig(rawData?: Record<string, unknown>): void {
  setAppFixedConfigSnapshot(
    rawData
      ? ({
          rawData,
          objectForNestedKeyPath: path => valueAtPath(rawData, path),
        } as AppFixedConfigSnapshot)
      : null,
  );
}
