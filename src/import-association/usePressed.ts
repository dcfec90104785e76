import { useState } from 'react';

/** Whether a line's field has been pressed. A list hands a line's views on to other lines, which begin untouched. */
export function usePressed(id: string): [isPressed: boolean, setPressed: (isPressed: boolean) => void] {
  const [pressedId, setPressedId] = useState<string>();
  if (pressedId !== undefined && pressedId !== id) setPressedId(undefined);
  return [pressedId === id, isPressed => setPressedId(isPressed ? id : undefined)];
}
