import { useEffect, useState } from 'react';
import type { FactoryClassId } from '#/instock-lookups/instockModes';
import { keyValueStorageAdapter } from '#/store/keyValueStorage';
import { useAppStore } from '#/store/useAppStore';
import { isScanType, offeredScanTypes, requestedScanType, type ScanType } from './scanTypes';

const STORAGE_KEY = 'INSTOCK_DEFAULT_SCAN_TYPE';

interface Wanted {
  factoryClassId?: FactoryClassId;
  scanType?: string;
}

/** What is scanned: the user's choice, else what the opener asks for, else what the user has set for always. */
export function useScanTypes(wanted: Wanted) {
  const configuration = useAppStore(state => state.fixConfiguration);
  const offered = offeredScanTypes(configuration);
  const requested = requestedScanType(wanted, configuration);
  const [stored, setStored] = useState<ScanType>('product_instock');
  /** Holds until the opener asks for something else. */
  const [choice, setChoice] = useState<{ type: ScanType; requested: ScanType | undefined }>();
  const offeredOrFirst = (type: ScanType) => (offered.includes(type) ? type : (offered[0] ?? type));
  const chosen = choice?.requested === requested ? choice?.type : undefined;
  const current = offeredOrFirst(chosen ?? requested ?? stored);

  useEffect(() => {
    let isWanted = true;
    keyValueStorageAdapter
      .getItem(STORAGE_KEY)
      .then(type => {
        if (isWanted && isScanType(type)) setStored(type);
      })
      .catch(error => console.warn('[CodeScanner] load default scan type failed:', error));
    return () => {
      isWanted = false;
    };
  }, []);

  return {
    offered,
    /** The company works with none of them. Until its configuration has arrived nobody knows. */
    hasNone: offered.length === 0 && Object.keys(configuration).length > 0,
    current,
    default: offeredOrFirst(stored),
    choose: (type: ScanType) => setChoice({ type, requested }),
    /** For the next time: now the current type stays. */
    setDefault(type: ScanType) {
      setChoice({ type: current, requested });
      setStored(type);
      keyValueStorageAdapter
        .setItem(STORAGE_KEY, type)
        .catch(error => console.warn('[CodeScanner] save default scan type failed:', error));
    },
  };
}
