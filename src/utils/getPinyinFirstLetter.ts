import pinyinInitials from './pinyinInitials.json';

const FIRST_IDEOGRAPH = 0x4e00;

/** The letter under which a text is looked up: "#" for digits and signs, nothing for a blank text. */
export function getPinyinFirstLetter(text: string | null | undefined): string {
  if (!text || text.trim() === '') return '';
  if (/^[a-z]/i.test(text)) return text.charAt(0).toUpperCase();
  return pinyinInitials.charAt(text.charCodeAt(0) - FIRST_IDEOGRAPH) || '#';
}
