#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace engine {
class Arranger;
class Panel;
class ScrollView;
class SpriteWidget;
}  // namespace engine

// Lists whose rows are cloned from the first one, and scroll views that bring a row into view.
class GUIHelper {
  template <class T>
  using Ref = engine::Ref<T>;
  using ObjectRef = Ref<engine::Object>;
  using PanelRef = Ref<engine::Panel>;
  using ScrollViewRef = Ref<engine::ScrollView>;
  // In a parameter: V is named by the caller, so that lambdas fit.
  template <class... Args>
  using Handler = std::type_identity_t<std::function<void(Args...)>>;

 public:
  // A view that shows a record with an id.
  class IGUIListItem {
   public:
    virtual ~IGUIListItem() = default;
    virtual int RequestID() const = 0;
    virtual void Refill() = 0;
    virtual void Clean() = 0;
  };

  template <class V, class M>
  class IScrollListController {
   public:
    virtual ~IScrollListController() = default;
    virtual bool CompareItems(const Ref<V>& view, const M& record) = 0;
    virtual void AddSingleViewItem(const M& record) = 0;
  };

  class IGUIListItemWithPlaceLabel {
   public:
    virtual ~IGUIListItemWithPlaceLabel() = default;
    // Counts from 1.
    virtual void FillPlaceLabel(int place) = 0;
  };

  // ---- lists

  // Shows so many views of class V: those that are there, then clones of the first one. With forceReuseActiveItems the
  // list is filled anew from its first view; without, the views that are shown stay as they are and so many are added.
  // All clones of a call get the same place, right after the views that were there: the last one stands first.
  template <class V>
  static void FillComplicatedGUIList(const ObjectRef& container, int count, bool forceReuseActiveItems,
                                     const Handler<int, const Ref<V>&>& newObjCreatedHandler) {
    Fill(ObjectsOf(container->GetAllInDescendants<V>(true)), container, count, forceReuseActiveItems,
         [&newObjCreatedHandler](int index, engine::Object& view) {
           CallNewObjectHandler<V>(newObjCreatedHandler, index, view.Get<V>());
         });
  }
  // One view for each key.
  template <class View, class Map>
    requires requires { typename Map::value_type::first_type; }
  static void FillComplicatedGUIList(
      const ObjectRef& container, const Map& dict, bool forceReuseActiveItems,
      const Handler<const typename Map::value_type::first_type&, const Ref<View>&>& newObjCreatedHandler) {
    std::vector<std::remove_cv_t<typename Map::value_type::first_type>> keys;
    for (const auto& [key, value] : dict) {
      keys.push_back(key);
    }
    FillComplicatedGUIList<View>(container, static_cast<int>(keys.size()), forceReuseActiveItems,
                                 [&](int index, const Ref<View>& view) {
                                   if (newObjCreatedHandler) {
                                     newObjCreatedHandler(keys[static_cast<std::size_t>(index)], view);
                                   }
                                 });
  }

  // Refills the views whose record is still in the list, hides the others, and has a view added for each new record.
  template <class V, class M>
  static void UpdateGUIList(std::vector<M> records, const std::vector<Ref<V>>& scrollViewItems,
                            IScrollListController<V, M>& scrollListCtrl) {
    for (const Ref<V>& view : scrollViewItems) {
      const auto found =
          std::ranges::find_if(records, [&](const M& record) { return scrollListCtrl.CompareItems(view, record); });
      RefillOrHide(*view, view->Owner(), found != records.end());
      if (found != records.end()) {
        records.erase(found);
      }
    }
    for (const M& record : records) {
      scrollListCtrl.AddSingleViewItem(record);
    }
  }
  // The same with records by their ids.
  template <class V, class Map>
    requires requires { typename Map::value_type::second_type; }
  static void UpdateGUIList(Map records, const std::vector<Ref<V>>& scrollViewItems,
                            IScrollListController<V, typename Map::value_type::second_type>& scrollListCtrl) {
    for (const Ref<V>& view : scrollViewItems) {
      const auto found = records.find(view->RequestID());
      RefillOrHide(*view, view->Owner(), found != records.end());
      if (found != records.end()) {
        records.erase(found);
      }
    }
    for (const auto& [id, record] : records) {
      scrollListCtrl.AddSingleViewItem(record);
    }
  }

  template <class V>
  static void HideItems(const ObjectRef& container) {
    Hide(ObjectsOf(container->GetAllInDescendants<V>(true)));
  }
  // Leaves only those whose objects are inactive.
  template <class T>
  static void GetInactiveItems(std::vector<Ref<T>>& items) {
    std::erase_if(items, [](const Ref<T>& item) { return item->Owner().ActiveSelf(); });
  }
  template <class T>
  static void CallNewObjectHandler(const Handler<int, const Ref<T>&>& handler, int index, const Ref<T>& component) {
    if (handler) {
      handler(index, component);
    }
  }
  // Numbers the children of a grid or table in the order in which they are shown.
  template <class T>
  static void UpdatePlacesLabels(const Ref<engine::Arranger>& arranger) {
    int place = 0;
    for (const ObjectRef& child : ChildrenOf(*arranger)) {
      ++place;
      if (const Ref<T> item = child->Get<T>()) {
        item->FillPlaceLabel(place);
      }
    }
  }

  // ---- pictures

  // The longer side gets the length that the box has for it; the other follows in proportion.
  static void SetAndFitSprite(const Ref<engine::SpriteWidget>& sprite, const std::string& spriteName,
                              const engine::Vec2& sizeToFit);

  // ---- scrolling

  // Glides so that the item, whose origin is at its top, ends at the lower edge. Then the content is brought back
  // within its bounds, or the view is reset.
  static void ScrollItemToBottom(const ScrollViewRef& scrollView, const PanelRef& scrollViewPanel,
                                 const ObjectRef& item, float strength, bool restrict);
  // Where the panel must stand for the item to lie where the panel's origin was.
  static engine::Vec3 GetSpringPosition(const ObjectRef& equippedItem, const ScrollViewRef& scrollView,
                                        const PanelRef& scrollViewPanel);
  // Glides to an item that isn't seen, unless all content is.
  static void SpringTo(const ObjectRef& equippedItem, const ScrollViewRef& scrollView, const PanelRef& scrollViewPanel,
                       int strength);
  static void SpringToVertical(const ObjectRef& equippedItem, const ScrollViewRef& scrollView,
                               const PanelRef& scrollViewPanel, int strength);
  static bool DoesScrollViewFitHorizontallyInPanelClipping(const ScrollViewRef& scrollView,
                                                           const PanelRef& scrollPanel);
  static bool DoesScrollViewFitVerticallyInPanelClipping(const ScrollViewRef& scrollView, const PanelRef& scrollPanel);
  static bool IsItemVisibleInPanel(const ObjectRef& item, const PanelRef& panel);
  // Content that fits lies in the middle, longer content begins at its top or left end.
  static void CustomResetScrollViewPosition(const ScrollViewRef& scrollView, const PanelRef& scrollPanel);

 private:
  using Objects = std::vector<ObjectRef>;

  template <class V>
  static Objects ObjectsOf(const std::vector<Ref<V>>& views) {
    Objects objects;
    for (const Ref<V>& view : views) {
      objects.emplace_back(view->Owner());
    }
    return objects;
  }
  static Objects ChildrenOf(const engine::Arranger& arranger);
  static void Fill(Objects views, const ObjectRef& container, int count, bool forceReuseActiveItems,
                   const std::function<void(int, engine::Object&)>& handler);
  static void Hide(const Objects& views);
  static void RefillOrHide(IGUIListItem& view, engine::Object& object, bool hasRecord);
  static void Spring(const ObjectRef& item, const ScrollViewRef& scrollView, const PanelRef& panel, int strength);
};
