/*
 * Holds the one open picker sheet as a request in state, where `undefined` means closed. Taps
 * change only the request's own selection; the caller hears of it through `onConfirm`, and closing
 * without confirming calls nothing.
 */
import { useState } from 'react';
import type { PrintPickerOption } from './printPickerOptions';

/** What the picker's sheet asks. */
export interface PrintPickerRequest {
  title: string;
  mode: 'single' | 'multi';
  options: readonly PrintPickerOption[];
  selected: readonly string[];
  /** What is ticked after a tap on this key, where ticks follow one another. */
  normalizeSelected?: (selected: readonly string[], key: string) => readonly string[];
  onConfirm: (selected: readonly string[]) => void;
}

/** One sheet at a time: opening another one replaces it. */
export function usePrintPicker() {
  const [request, setRequest] = useState<PrintPickerRequest>();

  function openSinglePicker(
    title: string,
    options: readonly PrintPickerOption[],
    current: string,
    onChoose: (key: string) => void,
  ): void {
    const selected = current === '' ? [] : [current];
    // Confirming with nothing selected passes an empty key, so `onChoose` has to expect one.
    setRequest({ title, mode: 'single', options, selected, onConfirm: ([key = '']) => onChoose(key) });
  }

  function openMultiPicker(question: Omit<PrintPickerRequest, 'mode'>): void {
    setRequest({ ...question, mode: 'multi' });
  }

  function togglePickerOption({ key }: PrintPickerOption): void {
    // A tap that arrives after closing finds no request and leaves the sheet closed.
    setRequest(open => open && { ...open, selected: selectedAfterTap(open, key) });
  }

  function closePicker(): void {
    setRequest(undefined);
  }

  function confirmPicker(): void {
    // Called before closing, so a sheet opened from within `onConfirm` would be closed again at
    // once.
    request?.onConfirm(request.selected);
    closePicker();
  }

  return { request, openSinglePicker, openMultiPicker, togglePickerOption, confirmPicker, closePicker };
}

export type PrintPicker = ReturnType<typeof usePrintPicker>;

function selectedAfterTap({ mode, selected, normalizeSelected }: PrintPickerRequest, key: string) {
  if (mode === 'single') return [key];
  // With a and b selected, a tap on a leaves b, and a tap on c gives a, b, c. The normalizer sees
  // the list after this toggle.
  const toggled = selected.includes(key) ? selected.filter(other => other !== key) : [...selected, key];
  return normalizeSelected ? normalizeSelected(toggled, key) : toggled;
}
