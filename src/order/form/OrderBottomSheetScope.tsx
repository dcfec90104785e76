import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react';

/** Counts one more open sheet, until the returned function is called. */
type RegisterSheet = () => () => void;

/** For overlays: their content is drawn outside the screen and can't look the scope up from there. */
export const OrderBottomSheetRegistrationContext = createContext<RegisterSheet | undefined>(undefined);
const SheetVisibleContext = createContext(false);

/** Knows whether a bottom sheet is open over an order's screen, which then hides its save action. */
export function OrderBottomSheetScope({ children }: { children?: ReactNode }) {
  const [openSheets, setOpenSheets] = useState(0);
  const [register] = useState(
    (): RegisterSheet => () => {
      setOpenSheets(count => count + 1);
      return () => setOpenSheets(count => count - 1);
    },
  );
  return (
    <OrderBottomSheetRegistrationContext value={register}>
      <SheetVisibleContext value={openSheets > 0}>{children}</SheetVisibleContext>
    </OrderBottomSheetRegistrationContext>
  );
}

export function useOrderBottomSheetVisible(): boolean {
  return useContext(SheetVisibleContext);
}

/** Counts an overlay for as long as it is drawn. */
export function OrderBottomSheetPresence({ register }: { register: RegisterSheet }) {
  useLayoutEffect(() => register(), [register]);
  return null;
}

/** Counts a sheet that a screen draws by other means. */
export function useReportOrderBottomSheet(isOpen: boolean): void {
  const register = useContext(OrderBottomSheetRegistrationContext);
  useLayoutEffect(() => (isOpen ? register?.() : undefined), [isOpen, register]);
}
