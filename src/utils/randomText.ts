const characters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** None of these texts is a secret: they name rows and tell requests apart. */
export function generateRandomString(length: number): string {
  return Array.from({ length }, () => characters[Math.floor(Math.random() * characters.length)]).join('');
}

export function generateUniqueKey(length = 8): string {
  return Date.now().toString(36) + randomDigits().slice(0, length);
}

/** Sent as `api_token` with a submission, so that the server stores a repeated one only once. */
export function generateApiToken(): string {
  return `${Date.now()}-${randomDigits()}`;
}

function randomDigits(): string {
  return Math.random().toString(36).slice(2);
}
