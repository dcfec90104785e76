/*
 * Lets the user enter a brand with comments and pictures, and stores it for the given customer.
 * Saving runs in a fixed order: check the input, upload the pictures, then create the brand with
 * the picture ids that the upload returned. What was stored travels with the answer to `onSaved`,
 * which hands it to the opener before closing the popup.
 */
import { useState } from 'react';
import { Dimensions, StyleSheet } from 'react-native';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { isAccepted, messageText } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import type { ApiEnvelope } from '#/network/HttpClient';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { TextInput } from '#/ui/input/TextInput';
import { normalColors } from '#/ui/theme';
import { NewRecordForm, NewRecordPopup, newRecordStyles } from '../NewRecordPopup';
import { brandPictureRows, uploadAttachment, uploadedPictures } from './attachmentApi';
import { ChooseImage } from './ChooseImage';
import type { PickedImage } from './pickedImages';
import { addClientBrand } from './productionApi';
import type { ProductionPicture } from './yarnProduction';

interface Props {
  visible: boolean;
  /** The customer's id. */
  client: string;
  /** What the form holds. */
  brandName: string;
  onConfirm: (brand: { brandName: string; images: ProductionPicture[] }) => void;
  onClose: () => void;
}

/** Creates a brand of the form's customer, with its pictures. */
export function AddBrandPopup({ visible, ...props }: Props) {
  return (
    <NewRecordPopup visible={visible} width={Dimensions.get('window').width * 0.9} onClose={props.onClose}>
      {visible && <BrandForm {...props} />}
    </NewRecordPopup>
  );
}

/**
 * Mounted only while the popup is visible, so each opening starts with empty comments, no pictures
 * and the name from the form. A `brandName` that changes while it is open isn't taken over, since
 * `useState` reads it once.
 */
function BrandForm({ client, brandName, onConfirm, onClose }: Omit<Props, 'visible'>) {
  const { showToast } = useAppActions();
  const [name, setName] = useState(brandName);
  const [comments, setComments] = useState('');
  const [pictures, setPictures] = useState<readonly PickedImage[]>([]);

  function tellFailure(answer: ApiEnvelope, fallback: string) {
    // Called after each request, whatever its outcome, so accepted answers must drop out here. An
    // expired session gets no toast from this form either.
    if (isAccepted(answer) || answer.status === SESSION_EXPIRED) return;
    showToast({ message: messageText(answer.info) || fallback });
  }

  /** Nothing if they didn't arrive. */
  async function upload(): Promise<ProductionPicture[] | undefined> {
    // No pictures is a success with an empty list, unlike the `undefined` of a failed upload. The
    // caller's `!images` tells them apart, as an empty array is truthy.
    if (pictures.length === 0) return [];
    const rows = brandPictureRows(pictures);
    const answer = await uploadAttachment({ list: rows });
    tellFailure(answer, '图片上传失败，请重试');
    return isAccepted(answer) ? uploadedPictures(answer, rows) : undefined;
  }

  const { isSaving, pressSave } = useSave({
    async send() {
      const brand = name.trim();
      // Both are checked before anything is uploaded. A name of mere spaces counts as empty, and a
      // missing customer is told first.
      if (client === '' || brand === '') {
        showToast({ message: client === '' ? '请先选择客户' : '请输入品牌名称' });
        return null;
      }
      const images = await upload();
      // `upload` has already told the user why. Going on would create the brand without its
      // pictures.
      if (!images) return null;
      const answer = await addClientBrand({
        client_id: client,
        brand_name: brand,
        comments: comments.trim(),
        ...(images.length > 0 && { pics: images.map(({ id = '' }) => ({ id })) }),
      });
      // Also after a failure: if only the answer was lost, the brand is there, and would be refused ever after.
      syncDataWithServer(['client_brand_name']).catch(() => {});
      tellFailure(answer, '保存失败，请重试');
      // The answer's own fields are kept beside `stored`. That holds the trimmed name and the
      // pictures as they were sent, so later typing can't change what is reported.
      return { ...answer, stored: { brandName: brand, images } };
    },
    onSaved({ stored }) {
      onConfirm(stored);
      onClose();
    },
  });

  return (
    <NewRecordForm cancel="取消" confirm="确定" isSaving={isSaving} onCancel={onClose} onConfirm={pressSave}>
      <ChooseImage images={pictures} onChange={setPictures} columns={3} imageSize={80} spacing={5} />
      <TextInput
        accessibilityLabel="品牌名称"
        placeholder="请输入品牌名称"
        placeholderTextColor={normalColors.placeholderGray}
        autoFocus={true}
        selectTextOnFocus={true}
        returnKeyType="done"
        submitBehavior="blurAndSubmit"
        value={name}
        onChangeText={setName}
        style={newRecordStyles.field}
      />
      <TextInput
        accessibilityLabel="客户要求"
        placeholder="填写客户要求..."
        placeholderTextColor={normalColors.placeholderGray}
        multiline={true}
        textAlignVertical="top"
        returnKeyType="done"
        submitBehavior="blurAndSubmit"
        value={comments}
        onChangeText={setComments}
        style={[newRecordStyles.field, styles.comments]}
      />
    </NewRecordForm>
  );
}

const styles = StyleSheet.create({ comments: { height: 80, paddingVertical: 8 } });
