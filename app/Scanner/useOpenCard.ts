import { useNavigation } from '@react-navigation/core';

/** The card's own screen, above the camera. */
export function useOpenCard(): (cardId: string) => void {
  const { navigate } = useNavigation();
  return (cardId) => navigate('Card', { itemId: cardId });
}
