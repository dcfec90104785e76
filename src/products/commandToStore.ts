import { type ConfigReader, firstConfigText } from '#/order/lines/configReading';
import type { SqlRunner } from '#/order/lines/currencies';
import { showToast } from '#/store/showToast';
import { restoreColorSizeOption, type Synchronise, saveColorSizeOption } from './colorSizeCommands';
import { isColorSizeOptionInvalid } from './colorSizeOptions';
import { findColorSizeNameConflict } from './colorSizeQueries';
import type { ColorSizeKind, ColorSizeOption, ColorSizeOptionDraft } from './productTypes';

interface Means {
  run: SqlRunner;
  synchronise: Synchronise;
  /** Whether the deleted option of that name is to come back in place of a new one. */
  askToRestore: () => Promise<boolean>;
}

/** What stores the typed option. Nothing when its name is taken, which the user is told, or when they decline. */
export async function commandToStore(
  draft: ColorSizeOptionDraft,
  { run, synchronise, askToRestore }: Means,
): Promise<(() => Promise<ColorSizeOption>) | undefined> {
  const { id, kind, name, groupName, isDefault } = draft;
  const namesake = id ? null : await findColorSizeNameConflict(run, kind, name);
  if (!namesake) {
    return async () => ({ ...(await saveColorSizeOption(draft, synchronise)), groupName, isDefault });
  }
  if (!isColorSizeOptionInvalid(namesake)) {
    showToast(t('Duplicate records exist'));
    return undefined;
  }
  if (!(await askToRestore())) return undefined;
  return async () => {
    await restoreColorSizeOption(kind, namesake.id, synchronise);
    return { ...namesake, toHide: '1' };
  };
}

/** Whether the company gives its colours, or sizes, their numbers itself. */
export function hasTypedCodes(read: ConfigReader, kind: ColorSizeKind): boolean {
  const key = `setauto_${kind}_no`;
  return firstConfigText(read, [`config.${key}`, key]) === '2';
}
