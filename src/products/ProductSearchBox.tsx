import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { SearchField } from '#/ui/input/SearchField';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { type InputKeyboard, useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { ProductSearchHistoryDropdown } from './ProductSearchHistoryDropdown';
import { recordProductSearchHistory } from './productSearchHistory';
import { useBlurInputWhenInactive } from './useBlurInputWhenInactive';
import type { ProductSearchHistoryResult } from './useProductListData';

interface Props {
  /** False while something else lies over the list: the field then leaves the keyboard and the screen alone. */
  active: boolean;
  keyword: string;
  onChange: (text: string) => void;
  onSubmit: (text: string) => void;
  /** Of a caller that draws the keyboard's toolbar itself. */
  searchInput?: InputKeyboard['textInput'];
  focusRequestKey: number;
  /** Whose searches are kept; nobody's when empty. */
  historyScope: string;
  /** What the last search found: null while it runs, absent where nobody tells. */
  searchResult?: ProductSearchHistoryResult | null;
  hasFailed: boolean;
}

/** A field that is just coming into view would lose the focus again. */
const FOCUS_DELAY = 80;

export function ProductSearchBox(props: Props) {
  const { active, keyword, onChange, onSubmit, searchInput, focusRequestKey, historyScope } = props;
  const t = useTranslate();
  const ownKeyboard = useInputKeyboard({ enabled: !searchInput });
  const keyboard = searchInput ?? ownKeyboard.textInput;
  const box = useRef<View>(null);
  const input = useRef<TextInputHandle>(null);
  const [isFocused, setFocused] = useState(false);
  const { searched, left } = useSearchRecord(props);

  useBlurInputWhenInactive(active, input);
  // Ended before the list is covered: a late focus would open the last searches over what covers it.
  useLayoutEffect(() => {
    if (!active || focusRequestKey <= 0) return undefined;
    const timer = setTimeout(() => input.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, [active, focusRequestKey]);

  function change(text: string) {
    searched(text);
    onChange(text);
  }

  return (
    <View ref={box} collapsable={false} style={styles.box}>
      <SearchField
        ref={input}
        value={keyword}
        onChangeText={change}
        placeholder={t('enter_product_no_or_name')}
        clearLabel="product-list-search-clear"
        keyboardType={keyboard.keyboardType}
        selectTextOnFocus={true}
        allowFontScaling={false}
        returnKeyType="done"
        onSubmitEditing={() => {
          onSubmit(keyword);
          Keyboard.dismiss();
        }}
        onFocus={() => {
          setFocused(true);
          keyboard.onFocus();
        }}
        onBlur={() => {
          setFocused(false);
          left();
          keyboard.onBlur();
        }}
      />
      <ProductSearchHistoryDropdown
        visible={active && isFocused && historyScope !== '' && keyword.trim() === ''}
        anchorRef={box}
        scope={historyScope}
        onSelect={entry => {
          change(entry);
          onSubmit(entry);
          input.current?.blur();
        }}
        onRequestClose={() => input.current?.blur()}
      />
      {!searchInput && <InputKeyboardToolbar keyboard={ownKeyboard} onDone={() => onSubmit(keyword)} />}
    </View>
  );
}

/** Keeps what was being searched when the field was left, once it is known to have found something. */
function useSearchRecord({ keyword, historyScope, searchResult, hasFailed }: Props) {
  /** Ahead of what is drawn: a choice from the history leaves the field at once. */
  const latest = useRef(keyword);
  const pending = useRef('');
  useLayoutEffect(() => {
    latest.current = keyword;
  }, [keyword]);

  /** False as long as the search has yet to end. */
  function settle(searchedFor: string): boolean {
    if (historyScope === '') return true;
    if (searchResult === null) return false;
    if (searchResult && !isSameKeyword(searchResult.keyword, searchedFor)) return false;
    if (hasFailed || searchResult?.resultCount === 0) return true;
    recordProductSearchHistory(searchedFor, historyScope).catch(error =>
      console.error('[ProductListView] persist search history failed:', error),
    );
    return true;
  }

  const settlePending = useEffectEvent(() => {
    if (pending.current !== '' && settle(pending.current)) pending.current = '';
  });
  useEffect(() => {
    if (searchResult) settlePending();
  }, [searchResult]);

  return {
    searched(text: string) {
      latest.current = text;
    },
    left() {
      pending.current = settle(latest.current) ? '' : latest.current;
    },
  };
}

function isSameKeyword(a: string, b: string): boolean {
  return a.trim().toLowerCase() === b.trim().toLowerCase();
}

const styles = StyleSheet.create({ box: { flex: 1 } });
