import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Modal } from 'react-native';
import { latestOnly } from '#/utils/latestOnly';
import { type AnchorRef, measureView, withinPortal } from '../anchored/useAnchorFrame';
import { useOptionalPortal } from '../portal/OverlayPortal';
import { createPortalId } from '../portal/portalId';
import { useBackButton } from '../useBackButton';
import { InputPanelOverlay } from './InputPanelOverlay';
import type { ArrowDirection, CustomInputPanelPlacement, Frame, Size } from './panelPlacement';

export interface CustomInputPanelHandle {
  value: string;
  setValue(value: string): void;
  /** Commits this value, or the current one, and closes. */
  confirm(value?: string): void;
  cancel(): void;
  showHud(message: string, durationMs?: number): void;
  arrowDirection?: ArrowDirection;
}

export interface CustomInputPanelRequest {
  /** The edited view's frame in the app. */
  anchorLayout?: Frame;
  anchorRef?: AnchorRef;
  placement?: CustomInputPanelPlacement;
  /** "immediate" hands over every value, "confirm" only the last. */
  commitMode?: 'confirm' | 'immediate';
  /** Spares a measuring pass. */
  panelSize?: Size;
  panelBackgroundColor?: string;
  panelBorderColor?: string;
  panelBorderRadius?: number;
  panelArrowBackgroundColors?: Partial<Record<ArrowDirection, string>>;
  showArrow?: boolean;
  value: string;
  onValueChange: (value: string) => void;
  onConfirm?: (value: string) => void;
  /** False keeps the panel open. */
  onCancel?: (panel: Pick<CustomInputPanelHandle, 'showHud'>) => unknown;
  renderPanel: (handle: CustomInputPanelHandle) => ReactNode;
  disableAndroidTouchSound?: boolean;
}

export interface CustomInputPanelController {
  open(request: CustomInputPanelRequest): void;
  /** Removes the panel without a word to its request. */
  close(): void;
}

/** A request whose anchor is known in the overlay's coordinates. */
export interface OpenedPanel {
  /** Another one with each opening: its content starts afresh. */
  id: string;
  request: CustomInputPanelRequest;
  anchor?: Frame;
}

const HUD_DURATION = 1200;

const PanelContext = createContext<CustomInputPanelController | null>(null);

interface Props {
  children?: ReactNode;
  /** For the modal window where there is no portal. Its anchor and its taps count from the screen's corner. */
  statusBarTranslucent?: boolean;
  /** Told whether a panel is open. */
  onActiveChange?: (active: boolean) => void;
}

/** Shows one floating input panel at a time, pointing at what it edits. */
export function CustomInputPanelProvider({ children, statusBarTranslucent = true, onActiveChange }: Props) {
  const portal = useOptionalPortal();
  const [portalId] = useState(() => createPortalId('custom-input-panel'));
  const [opening] = useState(latestOnly);
  const [panel, setPanel] = useState<OpenedPanel | null>(null);
  /** Ahead of the drawn state: a key may set and confirm a value in one go. */
  const current = useRef<OpenedPanel>(null);
  const { hud, showHud, hideHud } = useHud();

  function show(next: OpenedPanel | null) {
    current.current = next;
    setPanel(next);
  }

  const openPanel = useEffectEvent(async (request: CustomInputPanelRequest) => {
    hideHud();
    const isCurrent = opening.next();
    if (!request.anchorLayout && request.anchorRef?.current) show(null);
    const inApp = request.anchorLayout ?? (await measureView(request.anchorRef?.current));
    const anchor = inApp && portal ? await withinPortal(inApp, portal) : inApp;
    if (isCurrent()) show({ id: createPortalId('panel'), request, anchor });
  });

  const closePanel = useEffectEvent(() => {
    opening.cancel();
    hideHud();
    show(null);
  });

  const [controller] = useState<CustomInputPanelController>(() => ({
    open: request => openPanel(request),
    close: () => closePanel(),
  }));

  function setValue(value: string) {
    const opened = current.current;
    if (!opened) return;
    if (opened.request.commitMode === 'immediate') opened.request.onValueChange(value);
    show({ ...opened, request: { ...opened.request, value } });
  }

  function confirm(given?: string) {
    const request = current.current?.request;
    if (!request) return;
    const value = given ?? request.value;
    // An immediate panel has handed its current value over already.
    if (request.commitMode !== 'immediate' || value !== request.value) request.onValueChange(value);
    request.onConfirm?.(value);
    controller.close();
  }

  const cancel = useEffectEvent(() => {
    if (current.current?.request.onCancel?.({ showHud }) !== false) controller.close();
  });

  const isOpen = panel !== null;
  useEffect(() => onActiveChange?.(isOpen), [isOpen, onActiveChange]);
  // A modal window hears of the button by itself.
  useBackButton(isOpen && portal !== undefined, () => cancel());

  const overlay = panel && (
    <InputPanelOverlay
      // What has to be measured is measured anew.
      key={panel.request.panelSize ? undefined : panel.id}
      panel={panel}
      hud={hud}
      handle={{ value: panel.request.value, setValue, confirm, cancel: () => cancel(), showHud }}
    />
  );
  useLayoutEffect(() => {
    if (overlay) portal?.addPortal(portalId, overlay);
  }, [overlay, portal, portalId]);
  useLayoutEffect(() => {
    if (isOpen) return () => portal?.removePortal(portalId);
  }, [isOpen, portal, portalId]);

  return (
    <PanelContext value={controller}>
      {children}
      {overlay && !portal && (
        <Modal
          transparent={true}
          animationType="none"
          statusBarTranslucent={statusBarTranslucent}
          onRequestClose={() => cancel()}
        >
          {overlay}
        </Modal>
      )}
    </PanelContext>
  );
}

export function useCustomInputPanel(): CustomInputPanelController {
  const controller = useContext(PanelContext);
  if (!controller) throw new Error('useCustomInputPanel must be used within CustomInputPanelProvider');
  return controller;
}

/** One short message over the panel at a time. */
function useHud() {
  const [hud, setHud] = useState<string | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function hideHud() {
    clearTimeout(timer.current);
    setHud(null);
  }

  function showHud(message: string, durationMs = HUD_DURATION) {
    clearTimeout(timer.current);
    setHud(message);
    timer.current = setTimeout(hideHud, durationMs);
  }

  return { hud, showHud, hideHud };
}
