const hasLength = (password: string) => password.length >= 6 && password.length <= 20;

/** A reset takes any two of digits, letters and other characters. */
export function isValidResetPassword(password: string): boolean {
  const kinds = [/[0-9]/, /[a-z]/i, /[^0-9a-z]/i].filter(kind => kind.test(password));
  return hasLength(password) && kinds.length >= 2;
}

/** A new account needs letters and digits, and no underscore. */
export function isValidNewPassword(password: string): boolean {
  return hasLength(password) && /[a-z]/i.test(password) && /[0-9]/.test(password) && !password.includes('_');
}
