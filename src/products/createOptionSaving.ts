import type { SqlRunner } from '#/order/lines/currencies';
import { showToast } from '#/store/showToast';
import {
  restoreColorSizeOption,
  type Synchronise,
  saveColorSizeOption,
  UnansweredCommandError,
} from './colorSizeCommands';
import { isColorSizeOptionInvalid } from './colorSizeOptions';
import { findColorSizeNameConflict, queryManyColorSizeOptions } from './colorSizeQueries';
import type { ColorSizeOption, ColorSizeOptionDraft } from './productTypes';

interface Means {
  run: SqlRunner;
  synchronise: Synchronise;
  /** Whether the deleted option of that name is to come back in place of a new one. */
  askToRestore: () => Promise<boolean>;
}

/**
 * What stores the typed option. Nothing when its name is taken, which the user is told, or when they decline. The stored
 * one has an empty id where neither the server's answer nor the phone tells it.
 */
export type OptionSaving = (
  draft: ColorSizeOptionDraft,
) => Promise<(() => Promise<ColorSizeOption>) | undefined>;

type FindOption = () => Promise<ColorSizeOption | null | undefined>;

/**
 * For one opened editor. It remembers what became of each try: an option whose answer was lost is found again, and not
 * stored a second time, and one that someone else has changed is saved over once the user has been told.
 */
export function createOptionSaving({ run, synchronise, askToRestore }: Means): OptionSaving {
  let unanswered: { draft: ColorSizeOptionDraft; find: FindOption } | undefined;
  /** What the server has of it, as far as this editor knows better than its draft. */
  let held: Pick<ColorSizeOption, 'id' | 'lockVersion'> | undefined;

  async function findById({ kind }: ColorSizeOptionDraft, id: string) {
    const [option] = await queryManyColorSizeOptions(run, kind, [id]);
    return option;
  }

  /** The option whose answer was lost, if it was stored. Commands that fail bring the phone's copy up to date. */
  async function findStored(): Promise<ColorSizeOption | undefined> {
    const option = await unanswered?.find();
    if (!option || isColorSizeOptionInvalid(option)) return undefined;
    held = option;
    return option;
  }

  async function attempt(
    draft: ColorSizeOptionDraft,
    find: FindOption,
    send: () => Promise<ColorSizeOption>,
  ): Promise<ColorSizeOption> {
    try {
      return await send();
    } catch (error) {
      const isUnanswered = error instanceof UnansweredCommandError;
      if (isUnanswered) unanswered = { draft, find };
      // Without the phone's copy the server's refusal is all that is known.
      const stored = await findStored().catch(() => undefined);
      if (stored && hasSameTexts(draft, unanswered?.draft)) return stored;
      if (draft.id && !isUnanswered) held = await findById(draft, draft.id).catch(() => held);
      throw error;
    }
  }

  return async typed => {
    if (unanswered) {
      const isUnchanged = hasSameTexts(typed, unanswered.draft);
      // What was typed since then changes the stored option: a new one would stand beside it.
      if (!isUnchanged) await synchronise([typed.kind]);
      const stored = await findStored();
      if (stored && isUnchanged) return async () => stored;
    }
    const draft = held ? { ...typed, id: held.id, lockVersion: held.lockVersion } : typed;
    const { id, kind, name, groupName, isDefault } = draft;
    const namesake = id ? null : await findColorSizeNameConflict(run, kind, name);
    if (namesake && !isColorSizeOptionInvalid(namesake)) {
      showToast(t('Duplicate records exist'));
      return undefined;
    }
    if (namesake) {
      if (!(await askToRestore())) return undefined;
      return () =>
        attempt(
          draft,
          () => findById(draft, namesake.id),
          async () => {
            await restoreColorSizeOption(kind, namesake.id, synchronise);
            return { ...namesake, toHide: '1' };
          },
        );
    }
    const find: FindOption = id
      ? async () => {
          const option = await findById(draft, id);
          return option && holds(option, draft) ? option : undefined;
        }
      : () => findColorSizeNameConflict(run, kind, name);
    return () =>
      attempt(draft, find, async () => {
        const saved = { ...(await saveColorSizeOption(draft, synchronise)), groupName, isDefault };
        // Not every server tells the id of a new one; the phone's copy has it by now, or it has none yet.
        return saved.id === '' ? ((await find().catch(() => null)) ?? saved) : saved;
      });
  };
}

function hasSameTexts(draft: ColorSizeOptionDraft, other: ColorSizeOptionDraft | undefined): boolean {
  return (['name', 'code', 'groupName', 'isDefault'] as const).every(
    field => draft[field] === other?.[field],
  );
}

function holds(option: ColorSizeOption, { name, code, groupName = '', isDefault }: ColorSizeOptionDraft) {
  return (
    option.name === name &&
    (option.groupName ?? '') === groupName &&
    (!code || option.code === code) &&
    (!isDefault || (option.isDefault ?? '2') === isDefault)
  );
}
