import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';

/** The form first makes room for the keyboard and settles; only then may it open lists below its fields. */
const SETTLED_AFTER_KEYBOARD = 220;
/** Where no keyboard comes up. */
const SETTLED_AFTER_FOCUS = 600;

const idle = { isTyping: false, isSettled: false };

/** Whether a field of the "more" form is being typed in, and whether the form has come to rest under it. */
export function useFormTyping(isFormActive: boolean) {
  const [typing, setTyping] = useState(idle);
  if (!isFormActive && typing !== idle) setTyping(idle);
  const { isTyping, isSettled } = typing;

  useEffect(() => {
    if (!isTyping || isSettled) return;
    const settle = () => setTyping({ isTyping: true, isSettled: true });
    let timer = setTimeout(settle, SETTLED_AFTER_FOCUS);
    const shown = Keyboard.addListener('keyboardDidShow', () => {
      clearTimeout(timer);
      timer = setTimeout(settle, SETTLED_AFTER_KEYBOARD);
    });
    return () => {
      clearTimeout(timer);
      shown.remove();
    };
  }, [isTyping, isSettled]);

  useEffect(() => {
    const hidden = Keyboard.addListener('keyboardDidHide', () => setTyping(idle));
    return () => hidden.remove();
  }, []);

  return {
    isTyping,
    isSettled,
    begin: (isKeyboardUp: boolean) => setTyping({ isTyping: true, isSettled: isKeyboardUp }),
    end: () => setTyping(idle),
  };
}
