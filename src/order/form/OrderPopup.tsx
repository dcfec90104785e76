import { useContext } from 'react';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupProps } from '#/ui/popup/AutoHeightCustomPopup';
import { OrderBottomSheetPresence, OrderBottomSheetRegistrationContext } from './OrderBottomSheetScope';

/** The popup of order screens: at the bottom it counts as an open sheet until it has fully closed. */
export function OrderPopup({ position = 'bottom', children, ...rest }: AutoHeightCustomPopupProps) {
  const register = useContext(OrderBottomSheetRegistrationContext);
  return (
    <AutoHeightCustomPopup {...rest} position={position}>
      {position === 'bottom' && register && <OrderBottomSheetPresence register={register} />}
      {children}
    </AutoHeightCustomPopup>
  );
}
