import { NavigationContext } from '@react-navigation/native';
import {
  type ContextType,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { useActualDimensions } from './ActualDimensions';
import { createPortalEntries, type PortalEntries } from './portalEntries';

/** Stays the same for the host's whole life, so an owner may hold on to it. */
export interface Portal {
  /** Adds the content on top, or replaces that of the id, which keeps its place. */
  addPortal(id: string, content: ReactNode): void;
  removePortal(id: string): void;
  /** For measuring the layer in the window. */
  getPortalRootRef(): RefObject<View | null>;
  /** For `measureLayout` relative to the layer; null while the layer isn't mounted. */
  getPortalRootHandle(): View | null;
}

const LAYER_ORDER = 100;

const PortalContext = createContext<Portal | undefined>(undefined);
const HostBottomInsetContext = createContext<number | undefined>(undefined);

interface HostProps {
  children?: ReactNode;
  /** Told whether the host holds at least one entry. */
  onActiveChange?: (active: boolean) => void;
  /** Taken off the layer's height. */
  bottomInset?: number;
}

/** Draws what the components inside it hand over in one layer above them all. */
function Host({ children, onActiveChange, bottomInset = 0 }: HostProps) {
  const { excludesBottomInset } = useActualDimensions();
  const layer = useRef<View>(null);
  const [entries] = useState(createPortalEntries);
  const [portal] = useState(
    (): Portal => ({
      addPortal: entries.add,
      removePortal: entries.remove,
      getPortalRootRef: () => layer,
      getPortalRootHandle: () => layer.current,
    }),
  );

  return (
    <PortalContext value={portal}>
      <HostBottomInsetContext value={excludesBottomInset ? 0 : undefined}>
        {/* Kept as a real view: the layer is to stand above the screens, not above what lies beside the host. */}
        <View style={styles.host} collapsable={false}>
          {children}
          <Layer ref={layer} entries={entries} bottomInset={bottomInset} onActiveChange={onActiveChange} />
        </View>
      </HostBottomInsetContext>
    </PortalContext>
  );
}

export const OverlayPortal = { Host };

/** Around a screen: what it draws in the layer above all screens still knows whose it is, and whether that is in front. */
export function ScreenPortal({ children }: { children: ReactNode }) {
  const portal = useContext(PortalContext);
  const screen = useContext(NavigationContext);
  const [own] = useState(() => portal && portalOf(screen, portal));
  return <PortalContext value={own}>{children}</PortalContext>;
}

function portalOf(screen: ContextType<typeof NavigationContext>, portal: Portal): Portal {
  const own: Portal = {
    ...portal,
    addPortal: (id, content) =>
      portal.addPortal(
        id,
        <NavigationContext value={screen}>
          <PortalContext value={own}>{content}</PortalContext>
        </NavigationContext>,
      ),
  };
  return own;
}

/** The nearest host; without one the caller can't work. */
export function usePortal(): Portal {
  const portal = useContext(PortalContext);
  if (!portal) throw new Error('usePortal must be used within OverlayPortal.Host');
  return portal;
}

export function useOptionalPortal(): Portal | undefined {
  return useContext(PortalContext);
}

/** Around what stands in a window of its own: the layer lies beneath it, so its lists open windows, too. */
export function WithoutPortal({ children }: { children: ReactNode }) {
  return <PortalContext value={undefined}>{children}</PortalContext>;
}

/**
 * The space that content at the layer's bottom keeps free for the system navigation area, less what the
 * caller keeps free already.
 */
export function usePortalBottomInset(keptFree = 0): number {
  const hostInset = useContext(HostBottomInsetContext);
  const safeAreaInset = useContext(SafeAreaInsetsContext)?.bottom ?? 0;
  return hostInset ?? Math.max(0, safeAreaInset - keptFree);
}

interface LayerProps {
  ref: RefObject<View | null>;
  entries: PortalEntries;
  bottomInset: number;
  onActiveChange: HostProps['onActiveChange'];
}

/** Alone in following the entries, so that an opening popup never redraws the screens below. */
function Layer({ ref, entries, bottomInset, onActiveChange }: LayerProps) {
  const { width, height } = useActualDimensions();
  const drawn = useSyncExternalStore(entries.subscribe, entries.current);

  useEffect(() => {
    onActiveChange?.(drawn.length > 0);
  }, [onActiveChange, drawn.length]);
  useEffect(() => () => onActiveChange?.(false), [onActiveChange]);

  return (
    <View
      ref={ref}
      collapsable={false}
      pointerEvents="box-none"
      style={[styles.layer, { width, height: height - bottomInset }]}
    >
      {/* Each a real view of its own: of views side by side, Android gives touches to the one of highest elevation. */}
      {drawn.map(({ id, content }) => (
        <View key={id} collapsable={false} pointerEvents="box-none" style={StyleSheet.absoluteFill}>
          {content}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  host: { flex: 1, overflow: 'visible' },
  layer: {
    position: 'absolute',
    top: 0,
    left: 0,
    zIndex: LAYER_ORDER,
    elevation: LAYER_ORDER,
    overflow: 'visible',
  },
});
