import { useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';

/** The field in use hands over its text when the keyboard leaves. */
const FIELDS_SETTLE = 100;

/**
 * One save at a time, and none after the record was stored: a late press, while the screen leaves, would store a
 * second one. `save` answers whether it stored the record.
 */
export function useSaveOnce(save: () => Promise<boolean>) {
  const latestSave = useRef(save);
  const isRunning = useRef(false);
  const [isSaving, setSaving] = useState(false);
  useLayoutEffect(() => {
    latestSave.current = save;
  });

  async function run(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setSaving(true);
    let isStored = false;
    try {
      isStored = await latestSave.current();
    } finally {
      isRunning.current = isStored;
      setSaving(false);
    }
  }

  function pressSave(): void {
    Keyboard.dismiss();
    setTimeout(run, FIELDS_SETTLE);
  }

  return { isSaving, pressSave };
}
